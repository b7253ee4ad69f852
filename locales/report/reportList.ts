import { texts } from '../pair.ts'

// The list of meeting reports. Each text in French, then in English.
export const reportList = texts({
  'list.eyebrow': ['{{code}} — documents diffusés', '{{code}} — issued documents'],
  'list.title': ['Comptes-rendus', 'Reports'],
  'list.resume': ['Reprendre le compte-rendu en cours', 'Resume the report in progress'],
  'list.new': ['Nouveau compte-rendu', 'New report'],
  'list.intro': [
    'Un document diffusé ne change plus : son empreinte SHA-256 reste vraie. Le registre, lui, continue de vivre.',
    'An issued document no longer changes: its SHA-256 fingerprint stays true. The register, for its part, keeps living.',
  ],
  'list.empty': [
    'Aucun compte-rendu diffusé depuis Quillbeam. Le premier vient d’une réunion — enregistrée ici, ou depuis un enregistrement ou une transcription : « Nouveau compte-rendu ».',
    'No report issued from Quillbeam yet. The first one comes from a meeting — recorded here, or from a recording or a transcript: “New report”.',
  ],
  'list.issuedRecipients': ['diffusé · {{count}} dest.', 'issued · {{count}} recip.'],
  'list.unsent': ['diffusé · non envoyé', 'issued · not sent'],
  'list.perhapsSent': ['diffusé · peut-être envoyé', 'issued · perhaps sent'],
  'list.send': ['Envoyer ce compte-rendu…', 'Send this report…'],
  'list.notNow': ['Un autre compte-rendu est en cours', 'Another report is in progress'],
  'list.notNowDetail': ['Terminez-le, puis envoyez celui-ci.', 'Finish it, then send this one.'],
  'list.savePdf': ['Enregistrer en PDF', 'Save as PDF'],
  'list.openHint': ['Ouvrez un compte-rendu pour le lire.', 'Open a report to read it.'],
})

// `labels.…`: how a report stands, and of what kind of meeting it is.
export const reportKinds = texts({
  'reportStatus.draft': ['Brouillon — à relire', 'Draft — to review'],
  'reportStatus.preparation': ['Diffusion en cours', 'Issuing'],
  'reportStatus.issued': ['Diffusé', 'Issued'],
  'reportStatus.partial': ['Diffusion partielle', 'Partly issued'],
  'reportStatus.failed': ['Échec de diffusion', 'Issue failed'],

  'reportType.site-meeting': ['Réunion de chantier', 'Site meeting'],
  'reportType.visit': ['Visite de site', 'Site visit'],
  'reportType.arbitration': ['Réunion d’arbitrage', 'Arbitration meeting'],
  'reportType.teams-meeting': ['Réunion Teams', 'Teams meeting'],
})
