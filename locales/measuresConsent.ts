import { texts } from './pair.ts'

// The sheet that asks about usage measurement and error reports. Each text in French, then in English.
export const measuresConsent = texts({
  label: ['Avant de commencer', 'Before you start'],
  title: ['Deux réglages, à vous de dire', 'Two settings, and they are yours to make'],
  intro: [
    'Quillbeam travaille sur votre poste et ne nous envoie rien de vos chantiers. Vos pièces ne partent qu’au fournisseur du modèle que vous activez. Deux mesures peuvent nous aider à améliorer le logiciel pendant la bêta : elles restent désactivées tant que vous ne dites pas oui, et se changent à tout moment dans Réglages › Confidentialité.',
    'Quillbeam works on your computer and sends us nothing from your projects. Your documents only go to the provider of the model that you activate. Two measures can help us improve the software during the beta: they stay off until you say yes, and can be changed at any time in Settings › Privacy.',
  ],
  'usage.title': ['Mesure d’usage', 'Usage measurement'],
  'usage.detail': [
    'Le logiciel utilisé dans la journée, un dossier ouvert, une connexion au modèle réussie ou non, un compte-rendu diffusé. Des comptes — jamais un contenu, un nom, une adresse.',
    'The software used in a day, a folder opened, a model connection that worked or did not, a report sent out. Counts — never a content, a name, an address.',
  ],
  'errors.title': ['Rapports d’erreur', 'Error reports'],
  'errors.detail': [
    'Quand Quillbeam se trompe : la classe de l’erreur, un code et l’endroit dans notre code. Jamais le message, jamais un fichier, jamais une clé.',
    'When Quillbeam gets it wrong: the class of the error, a code and the place in our code. Never the message, never a file, never a key.',
  ],
  policy: ['Ce que nous voyons, en détail', 'What we see, in detail'],
  without: ['Continuer sans partager', 'Continue without sharing'],
  with: ['Continuer avec ces choix', 'Continue with these choices'],
})
