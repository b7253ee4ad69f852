import { texts } from './pair.ts'

// What the main part says by itself: its dialogs and menu, the pages after a sign-in, the register's workbook. Each text
// in French, then in English. The maker's mailbox comes in as {{address}}.
export const main = texts({
  'model.unexpectedAnswer': ['réponse inattendue', 'unexpected answer'],
  'model.notConfigured': ['Modèle non configuré', 'No model configured'],
})
