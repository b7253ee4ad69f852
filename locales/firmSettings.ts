import { texts } from './pair.ts'

// The firm's section of the settings, as `settings.…`. Each text in French, then in English.
export const firmSettings = texts({
  'firm.title': ['Cabinet', 'Firm'],
  'firm.name': ['Nom du cabinet', 'Firm name'],
  'firm.namePlaceholder': ['Cabinet Exemple', 'Example & Partners'],
  'firm.yourName': ['Votre nom', 'Your name'],
  'firm.yourNamePlaceholder': ['Prénom Nom', 'First name Last name'],
  'firm.yourTitle': ['Votre titre', 'Your title'],
  'firm.yourTitleHint': [
    'Il suit votre nom sur les documents : OPC, Pilote de chantier, Coordinatrice OPC… Laissé vide, il suit la langue des documents.',
    'It follows your name on documents: Coordinator, Site manager, Project planner… Left empty, it follows the language of the documents.',
  ],
  'firm.hint': [
    'Ils signent les feuilles, les relances et le pied de chaque compte-rendu.',
    'They sign the worksheets, the reminders and the footer of every report.',
  ],
  'firm.hintDemo': [
    'Le chantier de démonstration garde son cabinet fictif ; vos noms valent pour vos chantiers.',
    'The demo site keeps its fictional firm; your names apply to your own sites.',
  ],

  'toast.firmSaved': ['Cabinet enregistré', 'Firm saved'],
})

// `store.…`: what stands for the names until they are given.
export const unnamedFirm = texts({
  defaultFirmName: ['Mon cabinet', 'My firm'],
  defaultCoordinatorName: ['Votre nom (Réglages)', 'Your name (Settings)'],
  theCoordinator: ['l’OPC', 'the coordinator'],
  firm: ['Cabinet', 'Firm'],
})

// `labels.…`: the coordinator's title, if no other is given.
export const usualTitle = texts({
  coordinatorTitle: ['OPC', 'Coordinator'],
})
