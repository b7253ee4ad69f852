import { texts } from '../pair.ts'

// A new report until its draft is there: recording the meeting or pasting its transcript, then the model's work. Each
// text in French, then in English.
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
    'mp3, m4a, mp4, wav, webm, ogg — jusqu’à 2 Go par fichier.',
    'mp3, m4a, mp4, wav, webm, ogg — up to 2 GB per file.',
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

  'gate.eyebrow': ['Nouveau compte-rendu · n°{{number}}', 'New report · no. {{number}}'],
  'gate.source': ['Une réunion devient son compte-rendu.', 'A meeting becomes its report.'],
  'gate.sourceHint': [
    'Enregistrez la séance (accord des participants — en France, article 226-1), choisissez son enregistrement, ou collez une transcription.',
    'Record the meeting (the participants’ agreement is required; in France, article 226-1), choose its recording, or paste a transcript.',
  ],
  'gate.runHint': [
    'Traitement par {{model}} — {{where}}. Rien ne bouge au registre avant votre diffusion ; vous pouvez passer à un autre chantier, le brouillon vous attend.',
    'Processed by {{model}} — {{where}}. Nothing moves in the register before you issue; you can switch to another site, the draft waits for you.',
  ],
  'gate.theModel': ['le modèle', 'the model'],
  'gate.onThisMachine': ['sur ce poste', 'on this machine'],
  'gate.atProvider': [
    'chez le fournisseur que vous avez configuré, avec votre clé',
    'at the provider you configured, with your key',
  ],
  'gate.generate': ['Générer le compte-rendu', 'Generate the report'],
  'gate.configureModel': ['Configurez un modèle dans les Réglages', 'Configure a model in Settings'],
  'gate.configureAudioModel': ['Renseignez le modèle audio dans les Réglages', 'Fill in the audio model in Settings'],
  'gate.stopFirst': ['Arrêtez l’enregistrement d’abord', 'Stop the recording first'],
  'gate.dateMissing': ['La date de la réunion est obligatoire.', 'The meeting date is required.'],
  'gate.inProgress': ['en cours', 'in progress'],
  'gate.interrupt': ['Interrompre', 'Interrupt'],
  'gate.discardRecording': [
    'L’enregistrement en cours sera arrêté et ce compte-rendu abandonné. Les parties déjà rangées restent dans Enregistrements/, mais le desk ne pourra plus les reprendre ensemble. Continuer ?',
    'The recording in progress will be stopped and this report abandoned. The parts already filed stay in Enregistrements/, but the desk will not be able to pick them up together again. Continue?',
  ],
  'gate.transcribedBy': ['Transcription par {{model}} — {{where}}.', 'Transcribed by {{model}} — {{where}}.'],
  'gate.resumeDraft': ['Reprendre le brouillon', 'Back to the draft'],
  'gate.discardTitle': ['Abandonner ce compte-rendu ?', 'Abandon this report?'],
  'gate.discard': ['Abandonner', 'Abandon'],
  'gate.discardDraft': [
    'Le brouillon et vos corrections seront perdus.',
    'The draft and your corrections will be lost.',
  ],
  'gate.discardNotes': ['Le texte collé ou saisi ici sera perdu.', 'The text pasted or typed here will be lost.'],
  'gate.discardRecorded': [
    'Les parties rangées restent dans Enregistrements/, mais le desk ne pourra plus les reprendre ensemble.',
    'The parts filed stay in Enregistrements/, but the desk will not be able to pick them up together again.',
  ],
  'gate.discardUnfiled': [
    'Les parties qui n’ont pas pu être écrites seront perdues.',
    'The parts that could not be written will be lost.',
  ],
  'gate.replaceTitle': ['Remplacer le brouillon ?', 'Replace the draft?'],
  'gate.replaceDraft': [
    'Une nouvelle génération remplace le brouillon et vos corrections.',
    'A new generation replaces the draft and your corrections.',
  ],

  'toast.micRefused': ['Micro refusé', 'Microphone refused'],
  'toast.micRefusedDetail': [
    'Autorisez Quillbeam dans Réglages Système › Confidentialité › Microphone.',
    'Allow Quillbeam in System Settings › Privacy › Microphone.',
  ],
  'toast.micUnavailable': ['Micro indisponible', 'Microphone unavailable'],
  'toast.recordingFiled': ['Enregistrement rangé', 'Recording filed'],
  'toast.recordingFiledDetail': ['Enregistrements/{{name}} — {{parts}}', 'Enregistrements/{{name}} — {{parts}}'],
  'toast.recordingIncomplete': ['Enregistrement incomplet', 'Recording incomplete'],
  'toast.partNotFiled': ['Partie non enregistrée', 'Part not saved'],
  'toast.partNotFiledDetail': [
    'La partie {{n}} n’a pas pu être écrite dans Enregistrements/ — vérifiez le disque ou le partage, la réunion continue.',
    'Part {{n}} could not be written to Enregistrements/ — check the drive or the share; the meeting is still recording.',
  ],
  'toast.nothingFiled': [
    'Aucune partie n’a été rangée dans Enregistrements/.',
    'No part was filed in Enregistrements/.',
  ],
  'toast.micLost': ['Micro perdu — l’enregistrement est interrompu', 'Microphone lost — the recording was interrupted'],
  'toast.sessionEnded': ['Quillbeam s’est arrêté pendant l’enregistrement', 'Quillbeam stopped during the recording'],
})

// `main.…`: the dialog that asks for a recording.
export const recordingDialog = texts({
  'dialog.audioTitle': ['Enregistrement de la réunion', 'Meeting recording'],
  'dialog.audioFilter': ['Audio', 'Audio'],
})
