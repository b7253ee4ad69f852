import { texts } from '../pair.ts'

// The report's paper, in the report's own language. Each text in French, then in English.
export const printedReport = texts({
  'document.capacity': ['Ordonnancement · Pilotage · Coordination', 'Coordinator'],
  'document.eyebrow': ['Réunion de chantier', 'Site meeting'],
  'document.title': ['Compte-rendu n°{{number}}', 'Report no. {{number}}'],
  'document.ref': ['Réf. {{reference}}', 'Ref. {{reference}}'],
  'document.issued': ['DIFFUSÉ', 'ISSUED'],
  'document.draft': ['BROUILLON', 'DRAFT'],
  'document.operation': ['Opération', 'Operation'],
  'document.ownership': ['Maîtrise d’ouvrage / d’œuvre', 'Client / Designer'],
  'document.attendance': ['Présences', 'Attendance'],
  'document.present': ['Présents :', 'Present:'],
  'document.excused': ['Excusés :', 'Apologies:'],
  'document.absent': ['Absents :', 'Absent:'],
  'document.summary': ['Synthèse', 'Summary'],
  'document.decisions': ['Décisions', 'Decisions'],
  'document.newActions': ['Actions ouvertes en séance', 'Actions opened in the meeting'],
  'document.colRef': ['Réf.', 'Ref.'],
  'document.colAction': ['Action', 'Action'],
  'document.colOwner': ['Responsable', 'Owner'],
  'document.colTrade': ['Lot', 'Trade'],
  'document.colDeadline': ['Échéance', 'Deadline (DD/MM/YYYY)'],
  'document.colPostponements': ['Reports', 'Postponed'],
  'document.postponedActions': [
    'Actions reportées des comptes-rendus précédents',
    'Actions carried over from previous reports',
  ],
  'document.defects': ['Réserves', 'Defects'],
  'document.defectCleared': ['Levée', 'Cleared'],
  'document.defectOpen': ['Ouverte', 'Open'],
  'document.blockers': ['Points bloquants', 'Blocking points'],
  'document.nextMeeting': ['Prochaine réunion', 'Next meeting'],
  'document.nextMeetingLine': ['{{date}} à {{time}}, {{place}}.', '{{date}} at {{time}}, {{place}}.'],
  'document.footerIssue_one': [
    'Diffusion : {{count}} destinataire · rédigé avec l’IA de Quillbeam, validé par {{opc}} · {{date}}',
    'Issued to {{count}} recipient · drafted with Quillbeam’s AI, validated by {{opc}} · {{date}}',
  ],
  'document.footerIssue_other': [
    'Diffusion : {{count}} destinataires · rédigé avec l’IA de Quillbeam, validé par {{opc}} · {{date}}',
    'Issued to {{count}} recipients · drafted with Quillbeam’s AI, validated by {{opc}} · {{date}}',
  ],
  'document.integrity': [
    'SHA-256 {{hash}} — empreinte du document figé, sans horodatage certifié',
    'SHA-256 {{hash}} — fingerprint of the frozen document, without certified timestamp',
  ],
  'document.integrityPending': [
    'Empreinte SHA-256 calculée à la diffusion — le document se fige alors',
    'SHA-256 fingerprint computed at issue — the document freezes then',
  ],
  'document.notFound': ['Compte-rendu introuvable.', 'Report not found.'],
  'document.coordinatorFallback': ['l’OPC', 'the coordinator'],
})
