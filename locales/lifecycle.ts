import { texts } from './text.ts'

// Each text in French, then in English.
export const lifecycle = texts({
  reconnect: ['Reconnecter le dossier déplacé', 'Reconnect a moved folder'],
  reconnectConfirm: [
    'Relier le chantier à ce dossier ?\n\nAncien : {{from}}\nNouveau : {{to}}\n\nLes chemins enregistrés seront mis à jour. Vérifiez que ce dossier contient bien le même chantier.',
    'Reconnect this project to this folder?\n\nPrevious: {{from}}\nNew: {{to}}\n\nSaved paths will be updated. Check that this folder contains the same project.',
  ],
})
