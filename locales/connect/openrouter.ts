import { texts } from '../pair.ts'

// What signing in to the router commits a practice to, said before the browser opens.
export const openrouter = texts({
  'openrouter.band': ['Se connecter avec OpenRouter', 'Sign in with OpenRouter'],
  'openrouter.summary': [
    'Le plus simple : vous vous connectez à un compte, il n’y a aucune clé à recopier. OpenRouter est un intermédiaire américain qui transmet vos demandes au modèle.',
    'The simplest way: you sign in to an account, with no key to copy. OpenRouter is an American intermediary that passes your requests on to the model.',
  ],
  'openrouter.action': ['Se connecter', 'Sign in'],
  'openrouter.title': ['Avant d’ouvrir votre navigateur', 'Before your browser opens'],
  'openrouter.intro': [
    'Se connecter n’envoie qu’un court message d’essai, et rien de vos chantiers. Vous déciderez d’activer, ou non, après avoir vu ce que cet accès prend en charge. Voici ce que cette connexion engagerait.',
    'Signing in sends only a short test message, and nothing of your sites. You will decide whether to activate once you have seen what this access covers. Here is what the connection would commit you to.',
  ],
  'openrouter.sent.title': ['Ce qui serait transmis', 'What would be transmitted'],
  'openrouter.sent.never': [
    'Ne part jamais : quoi que ce soit de vos chantiers pour un traitement que vous n’avez pas activé. Le dossier ne part pas d’un bloc, mais chaque pièce, même un email, peut partir dès qu’elle est lue ou qu’elle sert à une feuille.',
    'Never sent: anything of your sites for a treatment that you have not activated. The site folder does not leave all at once, but each piece, even an email, can leave as soon as it is read or used for a worksheet.',
  ],
  'openrouter.where.title': ['Où cela va', 'Where it goes'],
  'openrouter.where.body': [
    'OpenRouter, Inc. est une société américaine. Pour chaque demande, elle choisit un fournisseur de modèle parmi ceux qu’elle référence : le lieu du traitement n’est pas garanti dans l’Union européenne, et Quillbeam ne peut pas l’établir.',
    'OpenRouter, Inc. is an American company. For each request it picks a model provider among the ones it lists: the place of processing is not guaranteed to be in the European Union, and Quillbeam cannot establish it.',
  ],
  'openrouter.where.policy': [
    'Chaque appel porte une demande de non-conservation et de non-entraînement. C’est une demande répétée à chaque requête, pas un contrat que votre cabinet aurait signé.',
    'Every call carries a request for no retention and no training. It is a request repeated on each call, not a contract your practice has signed.',
  ],
  'openrouter.where.recordings': [
    'Pour les enregistrements, OpenRouter ne dit pas qu’il en tient compte : Quillbeam ne peut pas promettre qu’ils ne sont pas conservés. Exigez-le dans les réglages de confidentialité de votre compte.',
    'For recordings, OpenRouter does not say that it honours this request: Quillbeam cannot promise that they are not retained. Demand it in your account’s privacy settings.',
  ],
  'openrouter.where.privacy': ['Ouvrir ces réglages chez OpenRouter', 'Open those settings at OpenRouter'],
  'openrouter.billing.title': ['Qui facture', 'Who bills'],
  'openrouter.billing.body': [
    'OpenRouter, sur un crédit prépayé que vous rechargez chez eux. Des frais de rechargement peuvent s’appliquer : leur montant est indiqué par OpenRouter au moment du paiement, Quillbeam ne le connaît pas.',
    'OpenRouter does, against prepaid credit you top up with them. Top-up fees may apply: the amount is stated by OpenRouter at payment time, and Quillbeam does not know it.',
  ],
  'openrouter.billing.quillbeam': [
    'Quillbeam ne facture rien ici et ne prend aucune commission.',
    'Quillbeam bills nothing here and takes no commission.',
  ],
  'openrouter.before.title': [
    'Ce que votre cabinet doit avoir avant d’envoyer des données personnelles',
    'What your practice needs before sending personal data',
  ],
  'openrouter.before.body': [
    'Les pièces d’un chantier nomment des personnes. Avant de les confier à un sous-traitant établi hors de l’Union européenne, un cabinet doit normalement avoir accepté les conditions du fournisseur, savoir sur quelle base ce transfert repose, et l’inscrire à son registre des traitements.',
    'The pieces of a site name people. Before handing them to a processor established outside the European Union, a practice normally needs to have accepted the provider’s terms, to know what basis that transfer rests on, and to enter it in its record of processing activities.',
  ],
  'openrouter.before.quillbeam': [
    'Quillbeam ne vérifie aucun de ces points et ne s’y substitue pas.',
    'Quillbeam checks none of this and does not stand in for it.',
  ],
  'openrouter.browser': [
    'Quillbeam ouvre votre navigateur habituel, jamais une page à l’intérieur de l’application : la page de connexion est celle d’OpenRouter, et Quillbeam ne voit pas votre mot de passe. De votre compte, il ne lit que le crédit.',
    'Quillbeam opens your usual browser, never a page inside the application: the sign-in page is OpenRouter’s own, and Quillbeam does not see your password. Of your account, it reads only the credit.',
  ],
  'openrouter.open': ['Ouvrir mon navigateur', 'Open my browser'],
  'openrouter.waiting': [
    'Connexion en cours dans votre navigateur. Cette page reste ouverte — revenez ici quand c’est fait.',
    'Signing in, in your browser. This page stays open — come back here when it is done.',
  ],
  'openrouter.cancel': ['Annuler', 'Cancel'],
  'openrouter.failed': ['La connexion n’a pas abouti.', 'The connection did not complete.'],

  'openrouter.refusal.traitement_local_uniquement': [
    '« Modèles sur ce poste uniquement » est activé : aucun fournisseur en ligne ne peut être connecté.',
    '“Models on this machine only” is on: no online provider can be connected.',
  ],
  'openrouter.refusal.annule': ['La connexion a été interrompue.', 'The connection was interrupted.'],
  'openrouter.refusal.etat_inattendu': [
    'La réponse reçue ne correspond pas à la connexion demandée. Recommencez depuis ce poste.',
    'The answer received does not match the connection that was requested. Start again from this machine.',
  ],
  'openrouter.refusal.delai_depasse': [
    'Rien n’est revenu du navigateur dans les cinq minutes. Recommencez.',
    'Nothing came back from the browser within five minutes. Start again.',
  ],
  'openrouter.refusal.sans_code': [
    'OpenRouter n’a pas renvoyé d’autorisation.',
    'OpenRouter returned no authorisation.',
  ],
  'openrouter.refusal.echange_refuse': [
    'OpenRouter a refusé de délivrer la clé.',
    'OpenRouter refused to issue the key.',
  ],
  'openrouter.refusal.echange_incertain': [
    'Aucune réponse n’est revenue d’OpenRouter. Une clé a pu être créée malgré tout sur votre compte : vérifiez la liste sur openrouter.ai/settings/keys avant de recommencer.',
    'No answer came back from OpenRouter. A key may have been created on your account all the same: check the list at openrouter.ai/settings/keys before you start again.',
  ],
})
