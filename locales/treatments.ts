import { texts } from './pair.ts'

// Each text in French, then in English.
export const treatments = texts({
  title: ['Ce que le desk confie à un modèle', 'What the desk entrusts to a model'],
  tagline: ['cinq traitements, et où chacun va', 'five treatments, and where each one goes'],
  anchor: ['Traitements', 'Treatments'],

  'worksheet.title': ['Relire les feuilles', 'Review the worksheets'],
  'worksheet.what': [
    'Améliorer la première version à partir d’extraits du dossier.',
    'Improve the first version from excerpts of the dossier.',
  ],
  'worksheet.sent': [
    'La question ; le code, le nom et la commune du chantier ; des extraits de 60 pièces au plus, de 1 500 caractères chacun au plus, avec la référence, la nature, le titre et la date de la pièce ; la première version rédigée par Quillbeam ; le registre des actions en entier ; les intervenants (nom, entreprise, lot, adresse email) ; vous et vos collègues (nom, cabinet). Puis, au même modèle, des questions fermées : quelle pièce répond à la question ; chaque phrase de la feuille face au passage qu’elle cite ; ce que les pièces disent des actions, des pénalités et des réserves. Partent avec elles des phrases de ces pièces, le texte des marchés et, des derniers comptes-rendus, le résumé, les décisions et les réserves ouvertes.',
    'The question; the site’s code, name and town; extracts of up to 60 pieces, up to 1,500 characters each, with the piece’s reference, kind, title and date; the first version that Quillbeam wrote; the whole action register; the stakeholders (name, company, trade, email address); you and your colleagues (name, firm). Then, to the same model, closed questions: which piece answers the question; each sentence of the worksheet against the passage it cites; what the pieces say of the actions, the penalties and the defects. With them go sentences of these pieces, the text of the contracts and, from the latest reports, the summary, the decisions and the open defects.',
  ],
  'commitment_extraction.title': ['Repérer les engagements', 'Spot the commitments'],
  'commitment_extraction.what': [
    'Proposer les actions relevées dans les pièces. Vous les validez avant leur ajout au registre.',
    'Propose the actions found in the pieces. You validate them before they enter the register.',
  ],
  'commitment_extraction.sent': [
    'La pièce lue, même si c’est un email : sa référence, sa nature, son titre, sa date, son auteur (avec son adresse email) et son texte, jusqu’à 6 000 caractères, puis ce qui s’y ajoute ; le code, le nom et la commune du chantier ; les actions ouvertes ; les intervenants, vous et vos collègues (nom, entreprise, lot) ; la table des lots. Le même modèle vérifie ensuite chaque engagement trouvé face à la pièce. À l’import d’un registre, il lit les cellules d’état que Quillbeam n’a pas su lire ; une cellule lue comme faite devient une proposition de solde, jamais un solde. Pour une pièce dont la nature n’est pas reconnue, ou un scan qui vient d’être lu, sur ce poste ou par un modèle : le nom du fichier et les 400 premiers caractères du texte. Pour un email relevé dans la boîte : son expéditeur, son objet et ses 1 500 premiers caractères, avec le code et le nom du chantier, pour dire s’il appartient au chantier.',
    'The piece read, even when it is an email: its reference, kind, title, date, author (with their email address) and text, up to 6,000 characters, then what is added to it; the site’s code, name and town; the open actions; the stakeholders, you and your colleagues (name, company, trade); the table of trades. The same model then checks each commitment found against the piece. At a register import, it reads the status cells that Quillbeam failed to read; a cell read as done becomes a proposal to close, never a closure. For a piece whose kind is not recognised, or a scan that has just been read, on this machine or by a model: the file’s name and the first 400 characters of the text. For an email fetched from the mailbox: its sender, its subject and its first 1,500 characters, with the site’s code and name, to tell whether it belongs to the site.',
  ],
  'document_reading.title': ['Lire les scans et les photos', 'Read the scans and photos'],
  'document_reading.what': [
    'Lire les pièces qui demandent un modèle de lecture d’images. Le texte déjà sélectionnable est lu sur ce poste, sans modèle.',
    'Read the pieces that need an image-reading model. Text that is already selectable is read on this machine, with no model.',
  ],
  'document_reading.sent': [
    'Le nom du fichier, le nombre d’images et les images. Une petite photo part telle quelle, avec la date et le lieu que l’appareil y a notés. Un PDF est rendu page par page, jusqu’à six pages ; les suivantes ne partent pas et ne sont pas lues. Une pièce au texte sélectionnable est lue sur ce poste et ne part pas ici. Une fois lue, une pièce peut partir avec la relecture d’une feuille ou le repérage des engagements.',
    'The file’s name, the number of images and the images. A small photo leaves as it is, with the date and place that the camera noted in it. A PDF is rendered page by page, up to six pages; further pages neither leave nor are read. A piece with selectable text is read on this machine and not sent here. Once read, a piece can leave with a worksheet’s review or a search for commitments.',
  ],
  'transcription.title': ['Transcrire les enregistrements', 'Transcribe the recordings'],
  'transcription.what': [
    'Transformer l’enregistrement de la réunion en texte.',
    'Turn the meeting’s recording into text.',
  ],
  'transcription.sent': [
    'Le son de l’enregistrement, sans l’image s’il est filmé, en fichiers d’une dizaine de minutes, l’un après l’autre. Un fichier que Quillbeam ne sait pas lire part tel quel sous 25 Mo ; au-delà, il n’est pas transcrit du tout, et Quillbeam le dit.',
    'The recording’s sound, without the picture if it is filmed, in files of some ten minutes, one after another. A file that Quillbeam cannot read leaves as it is under 25 MB; above that it is not transcribed at all, and Quillbeam says so.',
  ],
  'report.title': ['Préparer les comptes-rendus', 'Prepare the reports'],
  'report.what': [
    'Préparer un brouillon à partir de la transcription et des actions encore ouvertes.',
    'Prepare a draft from the transcript and the actions still open.',
  ],
  'report.sent': [
    'La transcription de la réunion, ou le texte que vous avez collé, jusqu’à 120 000 caractères ; la date de la réunion ; les actions ouvertes ; les intervenants, vous et vos collègues (nom, entreprise, lot) ; pas les pièces. Puis, au même modèle, des questions fermées sur le brouillon obtenu : chaque point relevé face aux actions ouvertes du registre, et son lot.',
    'The meeting transcript, or the text that you pasted, up to 120,000 characters; the meeting’s date; the open actions; the stakeholders, you and your colleagues (name, company, trade); not the pieces. Then, to the same model, closed questions on the draft obtained: each point found against the register’s open actions, and its trade.',
  ],

  ownServer: ['Un serveur que vous indiquez', 'A server that you name'],
  'place.device': ['sur ce poste', 'on this device'],
  'place.declaredEu': ['Union européenne, déclarée par {{by}}', 'European Union, declared by {{by}}'],
  'place.unknown': ['lieu de traitement non établi', 'processing location not established'],
  voicesUnavailable: ['voix non distinguées', 'voices not separated'],
  'state.unconfigured': ['à régler', 'to set up'],
  'state.off': ['éteint', 'off'],
  'state.proposed': ['proposé, pas activé', 'proposed, not activated'],
  'state.active': ['en service', 'in service'],
  'state.blockedLocalOnly': ['bloqué par « ce poste uniquement »', 'blocked by « this device only »'],
  'state.accessRemoved': ['l’accès a été retiré', 'the access was removed'],
  'state.notWithThisAccess': ['aucun accès ne sait le faire', 'no access can do it'],
  'state.noAudioModel': ['aucun modèle audio', 'no audio model'],

  sentTitle: ['Ce qui est envoyé', 'What is sent'],
  costTitle: ['Ce que cela coûte', 'What it costs'],
  costOnThisDevice: ['Rien : le modèle tourne sur ce poste.', 'Nothing: the model runs on this machine.'],
  costUnmeasured: [
    'Nous ne l’avons pas mesuré. C’est la facture du fournisseur qui fait foi.',
    'We have not measured it. The provider’s invoice is what counts.',
  ],
  costObserved: [
    'Observé à {{amount}} l’heure d’enregistrement le {{date}}, extrapolé d’un échantillon de 600 s. Ce n’est pas un tarif : le fournisseur qui sert change d’un appel à l’autre. Votre compte OpenRouter montre ce qui a réellement été facturé.',
    'Observed at {{amount}} per hour of recording on {{date}}, extrapolated from a 600-second sample. This is not a tariff: the provider that serves changes from one call to the next. Your OpenRouter account shows what was actually charged.',
  ],

  change: ['Modifier ce traitement', 'Change this treatment'],
  chooseTitle: ['Quel accès prend en charge ce traitement', 'Which access covers this treatment'],
  chooseNone: ['Ne pas utiliser de modèle pour ce traitement', 'Do not use a model for this treatment'],
  chooseAdd: ['Ajouter une connexion pour ce traitement', 'Add a connection for this treatment'],
  unavailableReason: ['ne prend pas en charge ce traitement', 'does not cover this treatment'],
  current: ['en service', 'in service'],
  chosen: ['choisi', 'chosen'],
  consequenceTo: [
    'À partir de maintenant, « {{treatment}} » passera par {{access}} : {{what}} ira {{where}}.',
    'From now on, “{{treatment}}” will go through {{access}}: {{what}} will go {{where}}.',
  ],
  consequenceOff: [
    'À partir de maintenant, « {{treatment}} » ne passera par aucun modèle. Rien ne partira pour ce traitement.',
    'From now on, “{{treatment}}” will go through no model. Nothing will leave for this treatment.',
  ],
  othersUnchanged: ['Les quatre autres traitements ne bougent pas.', 'The other four treatments do not move.'],
  apply: ['Appliquer ce changement', 'Apply this change'],
  cancel: ['Annuler', 'Cancel'],
  failed: ['Le changement a échoué : {{error}}', 'The change failed: {{error}}'],
  consequenceWhat: ['tout ceci ({{sent}})', 'all this ({{sent}})'],
  'toward.device': ['au modèle installé {{place}}', 'to the model installed {{place}}'],
  'toward.declaredEu': ['dans l’{{place}}', 'to the {{place}}'],
  'toward.unknown': ['vers un {{place}}', 'off this machine, {{place}}'],
  shownAnew: [
    'Les réglages avaient changé entre-temps. Voici leur état actuel : vérifiez, puis réessayez.',
    'The settings had changed meanwhile. This is how they stand now: check, then try again.',
  ],
})
