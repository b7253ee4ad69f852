import { texts } from './pair.ts'

// The site sheet. Each text in French, then in English.
export const siteSheet = texts({
  aria: ['Fiche du chantier', 'Site sheet'],
  eyebrow: ['{{code}} — fiche du chantier', '{{code}} — site sheet'],
  intro: [
    'Ces informations renseignent l’en-tête et les destinataires du compte-rendu.',
    'This information fills the report’s header and recipients.',
  ],

  'field.name': ['Chantier', 'Site'],
  'field.code': ['Code', 'Code'],
  'field.commune': ['Commune', 'Municipality'],
  'field.cadence': ['Réunion de chantier', 'Site meeting'],
  'field.client': ['Maîtrise d’ouvrage', 'Client'],
  'field.clientEmail': ['Email MOA', 'Client email'],
  'field.designer': ['Maîtrise d’œuvre', 'Designer'],
  'field.designerEmail': ['Email MOE', 'Designer email'],

  'placeholder.code': ['ECH', 'ECH'],
  'placeholder.commune': ['Nanterre', 'Nanterre'],
  'placeholder.cadence': ['mardi 9h00', 'Tuesday 9:00'],
  'placeholder.client': ['SCI …', 'SCI …'],
  'placeholder.clientEmail': ['moa@…', 'client@…'],
  'placeholder.designer': ['Atelier …', 'Studio …'],
  'placeholder.designerEmail': ['moe@…', 'designer@…'],

  codeFrozen: ['Le code est figé : des comptes-rendus le portent.', 'The code is frozen: reports carry it.'],
  saved: ['Fiche enregistrée', 'Sheet saved'],
})
