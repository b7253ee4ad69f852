import { texts } from '../pair.ts'

// The review of what a new connection would carry, and its try on the demonstration site.
export const activateAndTry = texts({
  'activation.title': ['Vérifier, puis activer', 'Check, then activate'],
  'activation.lead': [
    'Cet accès répond. Il ne portera aucun de vos chantiers tant que vous n’aurez pas activé.',
    'This access answers. It will carry none of your sites until you activate it.',
  ],
  'activation.leadSaved': [
    'Cet accès est enregistré sur ce poste. Vous pouvez l’essayer sur la démonstration avant de l’activer.',
    'This access is saved on this machine. You can try it on the demonstration before you activate it.',
  ],
  'activation.leadInService': [
    'Cet accès répond, et il est enregistré. Les traitements déjà en service sur cet accès gardent leur modèle.',
    'This access answers, and it is saved. The treatments already in service on this access keep their model.',
  ],
  'activation.nothingProposed': [
    'Il n’y a rien à activer ici. Pour confier un traitement à cet accès, ouvrez Réglages › Traitements.',
    'There is nothing to activate here. To hand a treatment to this access, open Settings › Treatments.',
  ],
  'activation.notBeforeActivation': [
    'Les traitements proposés ici n’enverront rien avant que vous les activiez.',
    'The treatments proposed here will send nothing before you activate them.',
  ],
  'activation.costNotATariff': [
    'Ce n’est pas un tarif. Le même échantillon envoyé en {{otherShape}} a coûté {{other}} l’heure : plus de trois fois moins, à trois heures d’intervalle et sans rien changer à l’audio. Le relevé attribue l’écart, comme cause la plus probable, au fournisseur qui sert et qui change d’un appel à l’autre. Votre compte OpenRouter montre ce qui a réellement été facturé. La préparation du compte-rendu n’a pas été mesurée.',
    'This is not a tariff. The same sample sent as {{otherShape}} cost {{other}} per hour: more than three times less, three hours apart and with nothing changed about the audio. The measurement puts the gap down, as the most likely cause, to the provider that serves changing from one call to the next. Your OpenRouter account shows what was actually charged. Preparing the report has not been measured.',
  ],
  'activation.costUnknownProvider': [
    'Votre fournisseur facture cet usage selon ses propres tarifs. Quillbeam ne les connaît pas et ne peut rien promettre à leur sujet ; c’est sa facture qui fait foi.',
    'Your provider bills this usage at its own rates. Quillbeam does not know them and can promise nothing about them; its invoice is what counts.',
  ],
  'activation.doneToast_one': ['{{count}} traitement activé', '{{count}} treatment activated'],
  'activation.doneToast_other': ['{{count}} traitements activés', '{{count}} treatments activated'],
  'activation.doneToastDetail': [
    'Le registre des traitements dit par où chacun passe et ce qu’il envoie.',
    'The register of treatments says where each one goes and what it sends.',
  ],
  'activation.savedForTreatment': ['L’accès est enregistré', 'The access is saved'],
  'activation.chooseItThere': [
    'Choisissez-le dans le traitement d’où vous venez : le changement s’applique là, et lui seul.',
    'Choose it in the treatment you came from: the change applies there, and only there.',
  ],
  'activation.servesOthers': [
    'Mais il ne prend pas en charge « {{treatment}} » : ce traitement reste comme il est.',
    'But it does not cover “{{treatment}}”: that treatment stays as it is.',
  ],
  'activation.proposedTitle': ['Ce que cet accès prendrait en charge', 'What this access would cover'],
  'activation.unavailableTitle': ['Ce qu’il ne sait pas faire', 'What it cannot do'],
  'activation.keptTitle': ['Ce qui ne bouge pas', 'What does not move'],
  'activation.keptNote': [
    'Ces traitements gardent ce qu’ils ont : un accès qu’on ajoute ne remplace rien.',
    'These treatments keep what they have: an access you add replaces nothing.',
  ],
  'activation.creditTitle': ['Le crédit de ce compte', 'This account’s credit'],
  'activation.creditBalance': ['{{amount}} disponible, relevé à {{time}}', '{{amount}} available, read at {{time}}'],
  'activation.creditKeyLimit': [
    '{{amount}} disponible sous le plafond de cette clé, relevé à {{time}}',
    '{{amount}} available under this key’s cap, read at {{time}}',
  ],
  'activation.creditPartial': [
    'au plus {{amount}}, relevé à {{time}} — la lecture est partielle : {{missing}} n’a pas répondu.',
    'at most {{amount}}, read at {{time}} — the reading is partial: {{missing}} did not answer.',
  ],
  'activation.creditMissing.balance': ['le solde du compte', 'the account balance'],
  'activation.creditMissing.key': ['le plafond de la clé', 'the key’s own cap'],
  'activation.creditMissing.both': ['le compte', 'the account'],
  'activation.creditUnknown': [
    'OpenRouter n’a pas répondu à la lecture du crédit. Le montant reste visible sur votre compte.',
    'OpenRouter did not answer the credit reading. The amount stays visible on your account.',
  ],
  'activation.costTitle': ['Ce que cela coûte', 'What it costs'],
  'activation.costObserved': [
    'Une heure d’enregistrement a été observée à {{amount}} sur {{model}}, le {{date}}, extrapolée d’un échantillon de {{seconds}} secondes envoyé en {{shape}} — la forme que Quillbeam utilise.',
    'An hour of recording was observed at {{amount}} on {{model}}, on {{date}}, extrapolated from a {{seconds}}-second sample sent as {{shape}} — the shape Quillbeam uses.',
  ],
  'activation.costShape.json-input-audio': ['JSON (audio encodé dans le corps)', 'JSON (audio encoded in the body)'],
  'activation.costShape.multipart': ['multipart', 'multipart'],
  'activation.costOnThisDevice': [
    'Les modèles tournent sur ce poste : aucun fournisseur ne facture cet usage.',
    'The models run on this machine: no provider bills this usage.',
  ],
  'activation.nothingSent': [
    'Aucune pièce de vos chantiers n’a encore été envoyée.',
    'No piece of your sites has been sent yet.',
  ],
  'activation.atOnce': [
    'Dès l’activation, le modèle lit, dans celui de vos chantiers qui est ouvert :',
    'As soon as you activate, the model reads, in whichever of your sites is open:',
  ],
  'activation.atOnce.commitment_extraction': [
    'pour repérer les engagements, les pièces datées à partir du {{since}} (comptes-rendus : trois semaines), puis chaque nouvelle',
    'to spot the commitments, the pieces dated from {{since}} on (minutes: three weeks), then each new one',
  ],
  'activation.atOnce.document_reading': [
    'les scans et les photos que ce poste n’a pas su lire, quelle que soit leur date, puis chaque nouveau',
    'the scans and photos that this machine could not read, whatever their date, then each new one',
  ],
  'activation.activate': ['Activer ces traitements', 'Activate these treatments'],
  'activation.activating': ['Activation…', 'Activating…'],
  'activation.demo': ['Essayer sur le chantier de démonstration', 'Try it on the demonstration site'],
  'activation.later': ['Plus tard', 'Later'],
  'activation.failed': ['L’activation a échoué : {{error}}', 'Activation failed: {{error}}'],

  'proof.verified': ['Accès vérifié · {{name}}', 'Access verified · {{name}}'],
  'proof.question': ['Question posée : « {{question}} »', 'Question asked: « {{question}} »'],
  'proof.demoOnly': [
    'L’essai se fait sur le chantier fictif seulement — aucune pièce d’un chantier réel n’est envoyée.',
    'The try runs on the fictional site only — nothing from a real site is sent.',
  ],
  'proof.running': ['Relecture par {{brand}} en cours', 'Review by {{brand}} in progress'],
  'proof.elapsed': [
    '{{seconds}} s — la première version reste lisible',
    '{{seconds}} s — the first version stays readable',
  ],
  'proof.stopWaiting': ['Ne plus attendre', 'Stop waiting'],
  'proof.stopped': [
    'Essai interrompu. La demande est partie : si le fournisseur répond, la réponse ne sera pas affichée, et l’appel peut avoir été facturé.',
    'Test stopped. The request has left: if the provider answers, the answer will not be shown, and the call may have been billed.',
  ],
  'proof.failed': [
    'La relecture n’a pas abouti. La première version reste lisible.',
    'The review did not complete. The first version stays readable.',
  ],
  'proof.again': ['Recommencer l’essai', 'Run the test again'],
  'proof.reviewedBy': ['Relue par {{brand}}.', 'Reviewed by {{brand}}.'],
  'proof.nothing': [
    'La relecture n’a rien changé d’utile sur cette question. C’est un résultat, pas une panne.',
    'The review changed nothing useful on this question. That is a result, not a failure.',
  ],
  'proof.before': ['Première version', 'First version'],
  'proof.after': ['Après relecture', 'After review'],
  'proof.changed': ['Ce qui a changé', 'What changed'],
  'proof.counts': [
    '{{citationsBefore}} → {{citationsAfter}} citations · {{proposalsBefore}} → {{proposalsAfter}} propositions',
    '{{citationsBefore}} → {{citationsAfter}} citations · {{proposalsBefore}} → {{proposalsAfter}} proposals',
  ],
  'proof.coarse': [
    'Comparaison section par section, sur le texte rendu.',
    'Compared section by section, on the rendered text.',
  ],
  'proof.sectionUnchanged': ['inchangée', 'unchanged'],
  'proof.sectionRewritten': ['réécrite', 'rewritten'],
  'proof.sectionAdded': ['ajoutée', 'added'],
  'proof.sectionRemoved': ['retirée', 'removed'],
  'proof.proposals': ['Propositions au registre', 'Proposals for the register'],
  'proof.citations': ['Sources', 'Sources'],
  'proof.noExcerpt': ['Aucun extrait cité pour cette source.', 'No passage quoted for this source.'],
  'proof.audioUntested': ['Audio disponible, non testé', 'Audio available, not tested'],
  'proof.audioUntestedHint': [
    'La transcription d’un enregistrement n’a pas encore réussi avec cette clé.',
    'Transcribing a recording has not succeeded yet with this key.',
  ],
  'proof.audioNone': [
    'Pas de transcription des enregistrements avec ce fournisseur.',
    'No transcription of recordings with this provider.',
  ],
})
