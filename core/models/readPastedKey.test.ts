import { expect, test } from 'vitest'
import { planConnection, type Pasted, looksLikeKey } from './readPastedKey.ts'

const K32 = 'a1'.repeat(16)
const AZURE = 'https://roche.openai.azure.com'

test.each<[Pasted, object]>([
  [{ text: ' sk-ant-api03-abc\n' }, { kind: 'anthropic', key: 'sk-ant-api03-abc' }],
  [{ text: 'sk-or-v1-abc' }, { kind: 'openrouter', key: 'sk-or-v1-abc' }],
  [
    { text: 'sk-proj-abc', endpoint: AZURE },
    { kind: 'openai', key: 'sk-proj-abc' },
  ],
  [{ text: `mstrl_${K32}` }, { kind: 'mistral', key: `mstrl_${K32}` }],
  [
    { text: K32, expectedProvider: 'mistral' },
    { kind: 'mistral', key: K32 },
  ],
  [
    { text: K32, endpoint: `${AZURE}/openai/v1/?api-version=1` },
    { kind: 'azure', key: K32, endpoint: AZURE },
  ],
  [
    { text: 'x'.repeat(16), expectedProvider: 'openai' },
    { kind: 'openai', key: 'x'.repeat(16) },
  ],
  [{ text: 'Authorization: Bearer “sk-proj-abc\r\n def”' }, { kind: 'openai', key: 'sk-proj-abcdef' }],
  [{ text: 'http://192.168.1.4:11434/' }, { kind: 'ollama', endpoint: 'http://192.168.1.4:11434' }],
  [
    { text: ' localhost:11434/api/chat', expectedProvider: 'ollama', localOnly: true },
    { kind: 'ollama', endpoint: 'http://localhost:11434' },
  ],
  [
    { text: 'http://ollama.localhost', localOnly: true },
    { kind: 'ollama', endpoint: 'http://ollama.localhost' },
  ],
])('%o is taken for %o', (pasted, detection) => {
  expect(planConnection(pasted)).toEqual({ ok: true, detection })
})

test.each<[Pasted, string]>([
  [{ text: K32 }, 'fournisseur_ambigu'],
  [{ text: K32, expectedProvider: 'openai' }, 'fournisseur_incoherent'],
  [{ text: 'sk-ant-api03-abc', expectedProvider: 'openai' }, 'fournisseur_incoherent'],
  [{ text: 'x'.repeat(15), expectedProvider: 'openai' }, 'fournisseur_inconnu'],
  [{ text: 'x'.repeat(16), expectedProvider: 'ollama' }, 'fournisseur_inconnu'],
  [{ text: AZURE }, 'fournisseur_inconnu'],
  [{ text: 'sk-proj-abc\u200B' }, 'fournisseur_inconnu'],
  [{ text: 'Voici ma clé', endpoint: AZURE }, 'fournisseur_inconnu'],
  [{ text: '', endpoint: AZURE }, 'fournisseur_inconnu'],
  [{ text: K32, expectedProvider: 'azure' }, 'point_de_terminaison_invalide'],
  [{ text: K32, endpoint: 'http://roche.openai.azure.com' }, 'point_de_terminaison_invalide'],
  [{ text: K32, endpoint: 'https://moi@roche.openai.azure.com' }, 'point_de_terminaison_invalide'],
  [{ text: K32, endpoint: 'https://roche.openai.azure.com.example.org' }, 'point_de_terminaison_invalide'],
  [{ text: 'http://moi:secret@localhost:11434' }, 'point_de_terminaison_invalide'],
  [{ text: 'http://' }, 'point_de_terminaison_invalide'],
  [{ text: 'sk-proj-abc', localOnly: true }, 'traitement_local_uniquement'],
  [{ text: '', expectedProvider: 'mistral', localOnly: true }, 'traitement_local_uniquement'],
  [{ text: 'http://192.168.1.4:11434', localOnly: true }, 'traitement_local_uniquement'],
])('%o is refused: %s', (pasted, code) => {
  expect(planConnection(pasted)).toEqual({ ok: false, code })
})

test.each([
  ['  0123456789abcdef\n', true],
  ['0123456789abcde', false],
  ['0123456789 abcdef', false],
  ['Bearer 0123456789abcdef', true],
  ['Merci de nous transmettre les approvisionnements', false],
  ['helene@lanvaux.example', false],
  ['FTP://cabinet.example/cle', false],
])('"%s" can be a key: %s', (text, can) => {
  expect(looksLikeKey(text)).toBe(can)
})
