import { texts } from './pair.ts'

// The switch "Models on this machine only", as `settings.…`, and what is said while it is on. Each text in French, then
// in English.
export const localOnly = texts({
  'model.localOnlyTitle': ['Modèles sur ce poste uniquement', 'Models on this machine only'],
  'model.localOnlyDetail': [
    'Quillbeam n’appelle aucun fournisseur hors de ce poste. Un modèle local (Ollama) reste possible ; l’essai de connexion est bloqué lui aussi.',
    'Quillbeam calls no provider off this machine. A local model (Ollama) stays possible; the connection test is blocked too.',
  ],
  'privacy.localOnly': [
    '« Modèles sur ce poste uniquement » est activé : rien ne part.',
    '“Models on this computer only” is on: nothing leaves.',
  ],

  'model.localOnlyNote': [
    'Modèles sur ce poste uniquement : le modèle distant est désactivé.',
    'Models on this machine only: the remote model is disabled.',
  ],
})

// `connect.…`: the same, where a provider would be connected.
export const connectingLocalOnly = texts({
  'localOnly.title': ['« Modèles sur ce poste uniquement » est activé', '« Models on this machine only » is on'],
  'localOnly.body': [
    'Tant que ce réglage est actif, Quillbeam n’appelle aucun fournisseur hors de ce poste : l’essai de connexion est bloqué lui aussi. Désactivez-le pour connecter un fournisseur en ligne, ou choisissez Ollama.',
    'While that setting is on, Quillbeam calls no provider off this machine: the connection test is blocked too. Turn it off to connect an online provider, or choose Ollama.',
  ],
  'localOnly.disable': ['Désactiver sur ce poste', 'Turn off on this machine'],
})
