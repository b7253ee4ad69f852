import { texts } from './pair.ts'

// What the browser shows after a sign-in to Microsoft or to OpenRouter, as `main.…`. Each text in French, then in
// English.
export const signInPages = texts({
  'oauth.successTitle': [
    'Quillbeam est connecté à votre compte Microsoft.',
    'Quillbeam is connected to your Microsoft account.',
  ],
  'oauth.successBody': [
    'Vous pouvez fermer cet onglet et revenir à Quillbeam.',
    'You can close this tab and go back to Quillbeam.',
  ],
  'oauth.failureTitle': ['La connexion n’a pas abouti.', 'Sign-in did not complete.'],
  'oauth.failureBody': [
    'Revenez à Quillbeam et réessayez ; si votre organisation demande l’accord d’un administrateur, il lui suffit d’approuver « Quillbeam Desktop » une fois.',
    'Go back to Quillbeam and try again; if your organisation requires an administrator’s consent, they only need to approve “Quillbeam Desktop” once.',
  ],
  'openrouter.callback.noAuth': [
    'OpenRouter n’a pas renvoyé d’autorisation. Revenez à Quillbeam.',
    'OpenRouter returned no authorisation. Go back to Quillbeam.',
  ],
  'openrouter.callback.unknown': [
    'Cette page ne correspond à aucune connexion en cours.',
    'This page does not match any sign-in under way.',
  ],
  'openrouter.callback.already': [
    'C’est déjà fait. Vous pouvez revenir à Quillbeam.',
    'Already done. You can go back to Quillbeam.',
  ],
  'openrouter.callback.localOnly': [
    'Quillbeam ne peut plus joindre ce service : rien n’a été échangé.',
    'Quillbeam can no longer reach this service: nothing was exchanged.',
  ],
  'openrouter.callback.done': ['C’est fait. Vous pouvez revenir à Quillbeam.', 'Done. You can go back to Quillbeam.'],
})
