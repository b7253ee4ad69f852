import { texts } from './pair.ts'

// What stands around the notes on each version and the security notices, as `notes.…`. Each text in French, then in
// English.
export const releaseNotesSheet = texts({
  label: ['Nouveautés', 'What’s new'],
  title: ['Ce qui a changé', 'What changed'],
  intro: [
    'Ce qui est nouveau, ce qui marche mieux, ce qui est corrigé — depuis votre dernière version. Le dossier, les feuilles et le registre sont tels que vous les avez laissés.',
    'What is new, what works better, what is fixed — since your last version. The folder, the sheets and the register are as you left them.',
  ],
  version: ['Version {{version}} · {{date}}', 'Version {{version}} · {{date}}'],
  'kind.nouveau': ['NOUVEAU', 'NEW'],
  'kind.mieux': ['MIEUX', 'BETTER'],
  'kind.corrige': ['CORRIGÉ', 'FIXED'],
  'kind.avis': ['AVIS', 'NOTICE'],
  bulletins: [
    'Avis de sécurité — concerne la version installée sur ce poste',
    'Security notice — concerns the version installed on this machine',
  ],
  film: ['Voir le tutoriel', 'Watch the tutorial'],
  filmTitle: ['Une minute, sur {{host}}', 'One minute, on {{host}}'],
  more: ['En savoir plus', 'Read more'],
  close: ['Compris', 'Got it'],
})
