import { texts } from '../pair.ts'

// Where a report comes from. Each text in French, then in English.
export const recordAndGenerate = texts({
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
