import { texts } from './pair.ts'

// The model's section of the settings, as `settings.…`. Each text in French, then in English.
export const modelSettings = texts({
  'model.title': ['Modèle', 'Model'],
  'model.stateNone': ['aucun — première version des feuilles', 'none — first version of the worksheets'],
  'model.stateUntested': ['{{name}} · configuré, pas encore appelé', '{{name}} · configured, not called yet'],
  'model.stateReachable': ['{{name}} · joignable, dernier appel {{when}}', '{{name}} · reachable, last call {{when}}'],
  'model.stateFailedReason': [
    '{{name}} · dernier appel échoué {{when}} — {{reason}}',
    '{{name}} · last call failed {{when}} — {{reason}}',
  ],
  'model.stateFailed': ['{{name}} · dernier appel échoué {{when}}', '{{name}} · last call failed {{when}}'],
  'model.stateNoneLine': [
    'Première version des feuilles, sans relecture par un modèle',
    'First version of the worksheets, without a model’s review',
  ],
  'model.neverCalled': ['Configuré, jamais appelé', 'Configured, never called'],
  'model.lastCallOk': ['Dernier appel réussi {{when}}', 'Last successful call {{when}}'],
  'model.lastCallFailed': ['Dernier appel échoué {{when}}', 'Last call failed {{when}}'],
  'model.follow': ['Suivre les dépenses chez {{brand}}', 'Follow spending at {{brand}}'],
  'model.hint': [
    'Sans modèle, Quillbeam rédige la première version de chaque feuille à partir des pièces du chantier, chaque affirmation citée. Un modèle la relit, l’améliore et relève les engagements. Il ne voit que le chantier ouvert, et rien de ce qu’il propose n’entre au registre sans votre validation.',
    'Without a model, Quillbeam writes the first version of each worksheet from the site’s pieces, with every statement cited. A model reviews it, improves it and picks up commitments. It sees only the open site, and nothing that it proposes enters the register without your validation.',
  ],
  'model.connect': ['Connecter un modèle', 'Connect a model'],
  'model.manage': ['Gérer la connexion', 'Manage the connection'],
})

// `store.…`: the name of a local model, and when a model was last called.
export const modelStatus = texts({
  'model.ollama': ['Ollama — local', 'Ollama — local'],
  'model.callAt': ['à {{time}}', 'at {{time}}'],
  'model.callOn': ['le {{day}} à {{time}}', 'on {{day}} at {{time}}'],
})
