import { texts } from './pair.ts'

// The window that searches, asks and goes to a screen, as `shell.…`. Each text in French, then in English.
export const searchWindow = texts({
  'palette.title': ['Rechercher', 'Search'],
  'palette.placeholder': [
    'Rechercher une pièce, une action, poser une question…',
    'Search a document, an action, ask a question…',
  ],
  'palette.placeholderDemo': [
    'Rechercher une pièce, une action, poser une question, lancer une scène…',
    'Search a document, an action, ask a question, play a scene…',
  ],
  'palette.groupAsk': ['Demander', 'Ask'],
  'palette.groupAskQuillbeam': ['Demander à Quillbeam', 'Ask Quillbeam'],
  'palette.groupDemo': ['Démo', 'Demo'],
  'palette.groupGoTo': ['Aller à', 'Go to'],
  'palette.groupRecentWorksheets': ['Feuilles récentes', 'Recent worksheets'],
  'palette.groupPieces': ['Pièces', 'Documents'],
  'palette.groupRegister': ['Registre', 'Register'],
  'palette.groupWorksheets': ['Feuilles', 'Worksheets'],
  'palette.ask': ['Demander « {{q}} »', 'Ask “{{q}}”'],
  'palette.quote': ['« {{text}} »', '“{{text}}”'],
  'palette.actionMeta': ['{{owner}} · échéance {{deadline}}', '{{owner}} · due {{deadline}}'],
  'palette.beatField': ['Le terrain arrive (⌘⇧1)', 'Field material arrives (⌘⇧1)'],
  'palette.beatOcrNote': ['Lire une note manuscrite — OCR (⌘⇧2)', 'Read a handwritten note — OCR (⌘⇧2)'],
  'palette.beatOcrSlip': [
    'Lire un bordereau photographié — OCR (⌘⇧3)',
    'Read a photographed delivery slip — OCR (⌘⇧3)',
  ],
  'palette.beatEmail': ['Un email arrive — Outlook (⌘⇧4)', 'An email arrives — Outlook (⌘⇧4)'],
  'palette.beatPilot': ['Simulation : dépôt dans une GED (⌘⇧5)', 'Simulation: filing into a DMS (⌘⇧5)'],
  'palette.beatAgent': ['Agent : préparer + relancer (⌘⇧6)', 'Agent: prepare + remind (⌘⇧6)'],
  'palette.beatReport': ['Générer le compte-rendu (⌘⇧7)', 'Generate the report (⌘⇧7)'],
  'palette.viewRegister': ['Registre d’actions', 'Action register'],
  'palette.viewReports': ['Comptes-rendus', 'Reports'],
  'palette.viewInbox': ['Boîte du chantier', 'Site inbox'],
  'palette.viewJournal': ['Journal de Quillbeam', 'Quillbeam journal'],
  'palette.viewSettings': ['Réglages', 'Settings'],
  'palette.viewLiteracy': ['Ce que le modèle rate', 'What the model gets wrong'],
})
