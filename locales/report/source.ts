import { texts } from '../pair.ts'

// Where a report comes from. Each text in French, then in English.
export const source = texts({
  'source.recordingLabel': [
    '{{name}} · {{parts}} · {{minutes}} min {{seconds}} s',
    '{{name}} · {{parts}} · {{minutes}} min {{seconds}} s',
  ],
  'source.part_one': ['{{count}} partie', '{{count}} part'],
  'source.part_other': ['{{count}} parties', '{{count}} parts'],
  'source.recordedMeeting': ['Réunion enregistrée', 'Recorded meeting'],
  'source.minutes': ['{{n}} min', '{{n}} min'],
  'source.pastedTranscript': ['Transcription collée', 'Pasted transcript'],
  'source.line_one': ['{{count}} ligne', '{{count}} line'],
  'source.line_other': ['{{count}} lignes', '{{count}} lines'],
  'source.needsModel': ['un modèle à configurer', 'a model to configure'],
  'source.needsAudioModel': ['un modèle audio à renseigner', 'an audio model to fill in'],
  'source.missing': ['Il manque {{what}} — Réglages › Modèle', 'Missing: {{what}} — Settings › Model'],
  'source.record': ['Enregistrer la réunion', 'Record the meeting'],
  'source.recordHint': [
    'Par parties de dix minutes, chacune rangée dans Enregistrements/ dès qu’elle se termine.',
    'In ten-minute parts, each filed in Enregistrements/ as soon as it ends.',
  ],
  'source.recordInProgress': [
    'En cours — vous pouvez passer à un autre chantier, l’enregistrement continue et ses parties se rangent.',
    'Recording — you can switch to another site, the recording goes on and its parts get filed.',
  ],
  'source.start': ['Démarrer', 'Start'],
  'source.stop': ['Arrêter', 'Stop'],
  'source.stopping': ['Enregistrement…', 'Saving…'],
  'source.partsFiled_one': ['{{count}} partie rangée', '{{count}} part filed'],
  'source.partsFiled_other': ['{{count}} parties rangées', '{{count}} parts filed'],
  'source.existing': ['Un enregistrement existant', 'An existing recording'],
  'source.existingHint': [
    'mp3, m4a, wav, webm — jusqu’à 25 Mo par fichier.',
    'mp3, m4a, wav, webm — up to 25 MB per file.',
  ],
  'source.pick': ['Choisir…', 'Choose…'],
  'source.paste': ['Coller une transcription', 'Paste a transcript'],
  'source.pasteHint': [
    'Teams, Zoom, vos notes de séance — dans le champ ci-dessous.',
    'Teams, Zoom, your meeting notes — in the field below.',
  ],
  'source.pastePlaceholder': [
    'Collez ici la transcription ou vos notes de séance…',
    'Paste the transcript or your meeting notes here…',
  ],
  'source.meetingDate': ['Date de la réunion', 'Meeting date'],
  'source.continue': ['Continuer l’enregistrement', 'Continue recording'],
  'source.useRecording': ['Utiliser cet enregistrement', 'Use this recording'],
  'source.useText': ['Utiliser ce texte', 'Use this text'],
  'source.unfiled_one': ['{{count}} partie n’a pas pu être écrite', '{{count}} part could not be written'],
  'source.unfiled_other': ['{{count}} parties n’ont pas pu être écrites', '{{count}} parts could not be written'],
  'source.unfiledHint': [
    'Quillbeam garde ce son tant qu’il reste ouvert. Vérifiez le disque ou le partage, puis réessayez.',
    'Quillbeam keeps this audio for as long as it stays open. Check the drive or the share, then retry.',
  ],
  'source.soundMissing': [
    'Il manque {{time}} de son : l’ordinateur s’est peut-être mis en veille.',
    '{{time}} of sound are missing: the computer may have gone to sleep.',
  ],

  'consent.label': ['Avant d’enregistrer', 'Before recording'],
  'consent.title': ['Annoncez l’enregistrement aux participants', 'Announce the recording to the participants'],
  'consent.intro': [
    'Enregistrer une réunion sans l’accord des personnes présentes est une infraction — en France, l’article 226-1 du Code pénal. Lisez l’annonce ci-dessous à voix haute, attendez l’accord, puis confirmez. Hors de France, vérifiez ce qu’exige le droit du lieu où se tient la réunion : il peut demander davantage. La confirmation et sa date sont classées dans le dossier du chantier — elles ne nous sont pas transmises.',
    'Recording a meeting without the agreement of the people present is an offence in most places — in France, article 226-1 of the Criminal Code; elsewhere, the rule differs and can be stricter. Read the announcement below aloud, wait for their agreement, then confirm, and check what the law of the place where the meeting is held requires. The confirmation and its date are filed in the project folder — they are not sent to us.',
  ],
  'consent.scriptLabel': ['À lire à voix haute', 'Read aloud'],
  'consent.script': [
    'Avant de commencer : cette réunion va être enregistrée par {{firm}}, uniquement pour rédiger le compte-rendu. Pour transcrire l’enregistrement et préparer le compte-rendu, nous passons par des services en ligne que nous avons choisis — je peux vous dire lesquels. L’enregistrement est gardé dans le dossier du chantier, comme les autres pièces. Si l’un d’entre vous ne souhaite pas être enregistré, dites-le maintenant : nous prendrons des notes à la place.',
    'Before we start: this meeting will be recorded by {{firm}}, solely to write the meeting report. To transcribe the recording and prepare the report, we use online services we have chosen — I can tell you which ones. The recording is kept in the site folder, like the other documents. If any of you would rather not be recorded, say so now: we will take notes instead.',
  ],
  'consent.recipientsToday': [
    'Aujourd’hui, d’après vos Réglages : {{recipients}} — c’est ce que la ligne classée retient, et votre réponse si quelqu’un demande.',
    'Today, per your Settings: {{recipients}} — what the filed line records, and your answer if anyone asks.',
  ],
  'consent.recipientsUnknown': ['aucun service en ligne activé', 'no online service enabled'],
  'consent.recipientsTwo': ['{{a}} et {{b}}', '{{a}} and {{b}}'],
  'consent.checkAnnounced': [
    'J’ai lu cette annonce aux personnes présentes.',
    'I read this announcement to the people present.',
  ],
  'consent.checkAgreed': ['Personne ne s’y est opposé.', 'Nobody objected.'],
  'consent.lateHint': [
    'Quelqu’un arrive en cours de réunion ? Reprenez l’annonce pour lui. Quelqu’un refuse ? Arrêtez l’enregistrement et prenez des notes. Les services désignés sont ceux de vos Réglages à cet instant — c’est à vous de savoir où ils traitent, et changer de service après la réunion, c’est traiter l’enregistrement ailleurs que ce qui a été annoncé.',
    'Somebody joins mid-meeting? Repeat the announcement for them. Somebody refuses? Stop the recording and take notes. The services named are the ones in your Settings at this moment — it is for you to know where they process, and switching services after the meeting means processing the recording somewhere other than what was announced.',
  ],
  'consent.notice': ['La notice à envoyer avec la convocation', 'The notice to send with the invitation'],
  'consent.cancel': ['Ne pas enregistrer', 'Do not record'],
  'consent.confirm': ['C’est annoncé — enregistrer', 'Announced — start recording'],
  'consent.logLine': [
    '{{at}} — réunion du {{date}} — annonce lue et acceptée — {{firm}} — destinataires : {{recipients}} — annonce v{{version}}',
    '{{at}} — meeting of {{date}} — announcement read and accepted — {{firm}} — recipients: {{recipients}} — announcement v{{version}}',
  ],
  'consent.failed': [
    'Consentement non classé — l’enregistrement n’a pas démarré',
    'Consent not filed — the recording did not start',
  ],

  'steps.transcription': ['Transcription de l’enregistrement', 'Transcribing the recording'],
  'steps.extraction': [
    'Décisions, actions par lot, réserves — rapprochées du registre',
    'Decisions, actions by trade, defects — matched to the register',
  ],
  'steps.rewrite': ['Composition du compte-rendu', 'Composing the report'],

  'run.partOf': ['partie {{i}} / {{n}}', 'part {{i}} / {{n}}'],
  'run.interrupted': [
    'Vous avez interrompu la génération. Ce qui était déjà parti au fournisseur a pu être traité, et facturé.',
    'You interrupted the generation. What had already left for the provider may have been processed, and billed.',
  ],
  'run.aria': ['Génération', 'Generation'],
})
