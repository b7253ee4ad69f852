import { texts } from './pair.ts'

// The scenes that play on the demonstration site, as `dossier.…`. Each text in French, then in English.
export const demoScenes = texts({
  'pilot.eyebrow': ['Pilotage · computer use', 'Pilot · computer use'],
  'pilot.gateHint': [
    'Quillbeam va agir en votre nom sur {{tools}} — {{steps}} actions, journalisées. Rien ne démarre sans vous.',
    'Quillbeam will act on your behalf on {{tools}} — {{steps}} actions, logged. Nothing starts without you.',
  ],
  'pilot.stepHint': ['Étape {{i}}/{{n}} — {{label}}', 'Step {{i}}/{{n}} — {{label}}'],
  'pilot.doneHint': [
    'Terminé — CR n°18 déposé, tâche décalée au 24/07, MOE notifiée. Journal conservé au dossier.',
    'Finished — report no. 18 filed, task moved to 24/07, designer notified. Log kept in the dossier.',
  ],
  'pilot.authorize': ['Autoriser Quillbeam à agir', 'Let Quillbeam act'],
  'pilot.log': ['Journal des actions', 'Action log'],
  'pilot.footnote': [
    'Outils sans API : Quillbeam les pilote comme vous, et vous montre chaque geste.',
    'Tools without an API: Quillbeam drives them as you would, and shows you every move.',
  ],
  'pilot.logDetail': [
    '{{steps}} actions sur {{tools}} outils · journal conservé · MOE notifiée',
    '{{steps}} actions on {{tools}} tools · log kept · designer notified',
  ],
  'pilot.noteTitle': [
    'Journal de pilotage — GED Penhoat et planning partagé',
    'Pilot log — Penhoat DMS and shared schedule',
  ],
  'pilot.noteText': [
    '{{title}}. {{steps}} Terminé sans intervention ; chaque action a été journalisée.',
    '{{title}}. {{steps}} Finished without intervention; every action was logged.',
  ],
  'pilot.noteMeta_one': ['{{count}} action · pilotage', '{{count}} action · pilot'],
  'pilot.noteMeta_other': ['{{count}} actions · pilotage', '{{count}} actions · pilot'],
  'pilot.doneTitle': ['Pilotage terminé', 'Pilot finished'],
  'pilot.doneDetail': [
    'CR n°18 déposé sur la GED · planning partagé mis à jour · MOE notifiée',
    'Report no. 18 filed in the DMS · shared schedule updated · designer notified',
  ],
  'demoReport.eyebrow': ['Réunion enregistrée · compte-rendu', 'Recorded meeting · report'],
  'demoReport.headline': [
    'Réunion de chantier n°19 — enregistrée ce matin, 52 min',
    'Site meeting no. 19 — recorded this morning, 52 min',
  ],
  'demoReport.sourceHint': [
    'Enregistrement consenti (article 226-1) · 9 locuteurs · notes de séance jointes.',
    'Consented recording (article 226-1) · 9 speakers · meeting notes attached.',
  ],
  'demoReport.writing': ['Rédaction', 'Writing'],
  'demoReport.sheetHint': [
    'Brouillon prêt — relisez la synthèse, puis diffusez. Le document se fige au moment de la diffusion.',
    'Draft ready — review the summary, then issue. The document freezes at issue.',
  ],
  'demoReport.issuedHint': [
    'Diffusé à 16 destinataires · document figé · SHA-256 7c2e…a91f — le registre continue de vivre.',
    'Issued to 16 recipients · document frozen · SHA-256 7c2e…a91f — the register keeps living.',
  ],
  'demoReport.issue': ['Diffuser aux 16 destinataires', 'Issue to the 16 recipients'],
  'demoReport.aria': ['Extraction', 'Extraction'],
  'demoReport.title': ['Réunion de chantier n°{{number}}', 'Site meeting no. {{number}}'],
  'demoReport.logTitle': ['CR KPR-019 généré et diffusé', 'Report KPR-019 generated and issued'],
  'demoReport.logDetail': [
    '52 min de réunion → document diffusé à 16 destinataires · hash d’intégrité 7c2e…a91f',
    '52 min of meeting → document issued to 16 recipients · integrity hash 7c2e…a91f',
  ],
  'demoReport.toastTitle': ['CR KPR-019 diffusé', 'Report KPR-019 issued'],
  'demoReport.toastDetail': [
    '16 destinataires · accusés de réception à suivre',
    '16 recipients · read receipts to follow',
  ],
  'ocr.detected_one': [
    '{{count}} engagement détecté — proposé au registre ci-dessous.',
    '{{count}} commitment found — proposed to the register below.',
  ],
  'ocr.detected_other': [
    '{{count}} engagements détectés — proposés au registre ci-dessous.',
    '{{count}} commitments found — proposed to the register below.',
  ],
  'ocr.reading': [
    '{{read}}/{{total}} lignes · recherche d’engagements',
    '{{read}}/{{total}} lines · looking for commitments',
  ],
  'agent.aria': ['Agent', 'Agent'],
  'agent.eyebrow': ['Agent · sous votre validation', 'Agent · under your validation'],
  'agent.finished': ['terminé', 'finished'],
  'agent.awaitingValidation': ['en attente de validation', 'awaiting validation'],
  'agent.onTheTable': [
    'La feuille est sur la table — relisez, modifiez, envoyez.',
    'The worksheet is on the table — review, edit, send.',
  ],
  'agent.sentViaOutlook': [
    '{{reminders}} via Outlook · ordre du jour déposé',
    '{{reminders}} via Outlook · agenda filed',
  ],
  'agent.nothingToSend': [
    'Rien à envoyer — les relances sont déjà parties · ordre du jour déposé',
    'Nothing to send — the reminders already went · agenda filed',
  ],
  'agent.reminderSent_one': ['{{count}} relance envoyée', '{{count}} reminder sent'],
  'agent.reminderSent_other': ['{{count}} relances envoyées', '{{count}} reminders sent'],
  'agent.logTitle': ['Agent — préparer la réunion et relancer', 'Agent — prepare the meeting and remind'],
  'agent.logDetail': [
    '{{steps}} étapes · ordre du jour n°19 déposé · {{reminders}} après validation',
    '{{steps}} steps · agenda no. 19 filed · {{reminders}} after validation',
  ],
})
