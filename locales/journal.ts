import { texts } from './pair.ts'

// Each text in French, then in English.
export const journal = texts({
  eyebrow: ['Traçabilité', 'Traceability'],
  title: ['Journal de Quillbeam', 'Quillbeam journal'],
  intro: [
    'Ce que Quillbeam a lu, proposé et envoyé — et ce que vous avez validé.',
    'What Quillbeam read, proposed and sent — and what you validated.',
  ],
  'done.title': ['Ce que Quillbeam a fait', 'What Quillbeam did'],
  'done.empty': [
    'Rien encore — le journal s’écrit au fil des questions, des validations et des envois.',
    'Nothing yet — the journal fills in as you ask, validate and send.',
  ],
  'activity.title': ['Activité du chantier', 'Site activity'],
  'activity.empty': [
    'Rien encore — les comptes-rendus diffusés, les emails et les mouvements du registre s’inscrivent ici.',
    'Nothing yet — issued reports, emails and register changes are recorded here.',
  ],

  'link.worksheet': ['Ouvrir la feuille sur la table', 'Open the worksheet on the table'],
  'link.piece': ['Ouvrir la pièce', 'Open the document'],
  'link.action': ['Voir l’action au registre', 'See the action in the register'],
  'link.report': ['Ouvrir le compte-rendu', 'Open the report'],

  'tag.agent': ['AG', 'AG'],
  'tag.pilot': ['PI', 'PI'],
  'tag.worksheet': ['FT', 'WS'],
  'tag.validation': ['OK', 'OK'],
  'tag.sending': ['EM', 'EM'],
  'tag.ocr': ['OC', 'OC'],
  'tag.field': ['PH', 'PH'],
  'tag.report': ['CR', 'CR'],
  'tag.email': ['EM', 'EM'],
  'tag.dossier': ['IX', 'IX'],
})
