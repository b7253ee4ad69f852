import { texts } from './pair.ts'

// Each text in French, then in English.
export const tutorial = texts({
  own: ['Ouvrir mon chantier', 'Open my project'],
  label: ['Prise en main · Chantier d’exemple', 'Getting started · Example project'],
  title: ['Votre premier compte-rendu avec Quillbeam', 'Your first report with Quillbeam'],
  intro: [
    'Apprenez sur un chantier fictif, avec de vrais fichiers et le même éditeur que pour vos réunions.',
    'Learn on a fictional project, with real files and the same editor as for your own meetings.',
  ],
  start: ['Essayer avec le chantier d’exemple', 'Try the example project'],
  resume: ['Reprendre le tutoriel', 'Resume the tutorial'],
  restart: ['Créer un nouvel exemple', 'Create a new example'],
  restartHint: ['L’exemple précédent et ses fichiers sont conservés.', 'The previous example and its files are kept.'],
  location: [
    'Les fichiers de l’exemple sont créés dans un dossier d’apprentissage à part, que vous pouvez ouvrir depuis l’application. Aucun de vos dossiers n’est modifié.',
    'The example’s files are created in a separate learning folder, which you can open from the application. None of your folders is changed.',
  ],
  native: [
    'Installez Quillbeam pour créer le dossier d’exemple et exporter le PDF.',
    'Install Quillbeam to create the example folder and export a PDF.',
  ],

  hide: ['Masquer le guide', 'Hide the guide'],
  show: ['Afficher le guide', 'Show the guide'],
  close: ['Revenir au dossier', 'Return to the project'],
  folder: ['Voir les fichiers d’exemple', 'Show example files'],
  'steps.0': ['Découvrir le dossier', 'Explore the folder'],
  'steps.1': ['Préparer le compte-rendu', 'Prepare the report'],
  'steps.2': ['Relire et corriger', 'Review and correct'],
  'steps.3': ['Exporter le PDF', 'Export the PDF'],

  source: ['Ouvrir la transcription', 'Open the transcript'],
  sourceHint: [
    'Lisez la courte réunion fictive : qui doit transmettre le plan d’éclairage, et pour quelle date ?',
    'Read the short fictional meeting: who should send the lighting plan, and by what date?',
  ],
  listen: ['Écouter la réunion fictive (voix synthétique)', 'Listen to the fictional meeting (synthetic voice)'],
  transcript: ['Transcription', 'Transcript'],
  video: ['Voir comment faire', 'Show me how'],
  videoHint: [
    'Le film est facultatif et ne se charge qu’à votre demande. Le chantier qu’il montre peut différer de celui de l’exercice.',
    'The film is optional and loads only when you ask for it. The project that it shows may differ from the exercise.',
  ],
  videoError: [
    'La vidéo est indisponible. Vous pouvez continuer avec les instructions écrites.',
    'The video is unavailable. You can continue with the written instructions.',
  ],

  chooseHint: [
    'Ouvrez le brouillon fourni, ou faites générer un compte-rendu avec votre modèle.',
    'Open the supplied draft, or generate a report with your model.',
  ],
  prepared: ['Ouvrir le brouillon préparé', 'Open the prepared draft'],
  preparedHint: [
    'Sans clé ni appel à un modèle. Il reste un responsable à compléter d’après la transcription. Pour une vraie réunion, la génération demande un modèle connecté.',
    'No key and no model call. One owner is left for you to complete from the transcript. For a real meeting, generating needs a connected model.',
  ],
  generate: ['Générer avec mon modèle', 'Generate with my model'],
  connect: ['Connecter mon modèle', 'Connect my model'],
  preparedLabel: ['Brouillon fourni · aucune génération IA', 'Supplied draft · no AI generation'],
  generatedLabel: ['Génération avec votre modèle', 'Generation with your model'],

  reviewHint: [
    'Vérifiez la décision avec la transcription. Dans l’action, remplacez « À confirmer » par « {{name}} » et vérifiez la date du 22 septembre 2026.',
    'Check the decision against the transcript. In the action, replace “À confirmer” with “{{name}}” and check the date of 22 September 2026.',
  ],
  reviewGenerated: [
    'Vérifiez la décision, le responsable et l’échéance avec la transcription. Corrigez le document si besoin, puis confirmez votre relecture.',
    'Check the decision, the owner and the deadline against the transcript. Correct the document where needed, then confirm your review.',
  ],
  goToOwner: ['Corriger le responsable de l’action', 'Correct the action owner'],
  reviewed: ['J’ai vérifié le compte-rendu avec la source', 'I checked the report against the source'],

  openPdf: ['Ouvrir mon PDF', 'Open my PDF'],
  done: ['Vous avez préparé votre premier compte-rendu d’exemple.', 'You have prepared your first example report.'],
  next: [
    'Passez à un vrai chantier : ouvrez son dossier, puis préparez la première réunion. Générer le compte-rendu d’une vraie réunion demande un modèle connecté ; la messagerie se règle au moment de l’envoi.',
    'Move on to a real project: open its folder, then prepare the first meeting. Generating a real meeting’s report needs a connected model; the mailbox is set up when you send.',
  ],

  frozen: [
    'Ce chantier est en lecture seule. Créez un nouvel exemple pour poursuivre.',
    'This project is read-only. Create a new example to continue.',
  ],
  failed: [
    'Impossible de poursuivre. Vos fichiers sont conservés. Réessayez.',
    'Unable to continue. Your files have been kept. Please try again.',
  ],
  offline: [
    'Le parcours avec le brouillon fourni et les films fonctionnent sans connexion ; les modèles distants demandent internet.',
    'The journey with the supplied draft and the films work without a connection; remote models need the internet.',
  ],
  offlineHosted: [
    'Le parcours avec le brouillon fourni fonctionne sans connexion ; les films et les modèles distants demandent internet.',
    'The journey with the supplied draft works without a connection; films and remote models need the internet.',
  ],
  frFiles: ['Les documents de l’exercice sont en français.', 'The documents of the exercise are in French.'],
  pause: [
    'Vous pouvez quitter le guide et le reprendre depuis « Prise en main ».',
    'You can leave the guide and resume it from “Getting started”.',
  ],

  // What the report's own screens say on a tutorial site.
  pdfHint: [
    'Le PDF est un document d’exemple, marqué comme brouillon. Aucun email n’est envoyé.',
    'The PDF is an example document marked as a draft. No email is sent.',
  ],
  reviewSource: [
    'Vérifiez la transcription, puis lancez la génération.',
    'Check the transcript, then generate the report.',
  ],
  generateHint: [
    'La transcription fictive sera traitée par le modèle configuré. Les tarifs de votre fournisseur s’appliquent.',
    'The fictional transcript will be processed by your configured model. Your provider’s rates apply.',
  ],
  reviewTitle: ['Relisez, corrigez, puis exportez votre exemple.', 'Review, correct, then export your example.'],
  export: ['Exporter le PDF d’exemple', 'Export the example PDF'],
  exporting: ['Export en cours…', 'Exporting…'],
  documentPrepared: [
    'EXEMPLE FICTIF — Brouillon fourni pour cet exercice. Aucune génération IA effectuée pour ce brouillon. Non diffusé.',
    'FICTIONAL EXAMPLE — Draft supplied for this exercise. No AI generation performed for this draft. Not issued.',
  ],
  documentGenerated: [
    'EXEMPLE FICTIF — Brouillon généré avec un modèle pour cet exercice. Non diffusé.',
    'FICTIONAL EXAMPLE — Draft generated with a model for this exercise. Not issued.',
  ],
  integrityPending: [
    'Empreinte SHA-256 calculée lors de l’export du PDF d’exemple.',
    'SHA-256 fingerprint calculated when the example PDF is exported.',
  ],
})
