import { texts } from '../pair.ts'

// The guide to Azure OpenAI. Each text in French, then in English.
export const azure = texts({
  'entry.azure.summary': [
    'Pour les cabinets déjà équipés : la ressource et ses déploiements viennent de votre administrateur.',
    'For firms already equipped: the resource and its deployments come from your administrator.',
  ],

  'azure.prepare.lead': [
    'Ce guide s’adresse aux cabinets dont l’administrateur gère déjà un contrat Microsoft Azure. Vous n’ouvrez aucun compte : vous recevez de lui une clé et une adresse, dite point de terminaison.',
    'This guide is for firms whose administrator already manages a Microsoft Azure contract. You open no account: you receive a key from them, and an address called the endpoint.',
  ],
  'azure.account.title': ['Demander la ressource et le déploiement', 'Ask for the resource and the deployment'],
  'azure.account.instruction': [
    'Il faut une ressource Azure OpenAI, avec un déploiement du modèle gpt-5.6-luna dans la région France Central : c’est l’administrateur du cabinet qui les crée.',
    'An Azure OpenAI resource is needed, with a deployment of the model gpt-5.6-luna in the France Central region: the firm’s administrator creates both.',
  ],
  'azure.account.expected': [
    'L’administrateur vous annonce le nom du déploiement et sa région.',
    'The administrator tells you the deployment’s name and its region.',
  ],
  'azure.account.confirmation': ['La ressource et le déploiement existent', 'The resource and the deployment exist'],
  'azure.account.fallback': [
    'Dans le portail Azure, ouvrez le service Azure OpenAI, puis la ressource du cabinet.',
    'In the Azure portal, open the Azure OpenAI service, then the firm’s resource.',
  ],
  'azure.account.note.deployment': [
    'Pour transcrire les réunions, demandez aussi un déploiement de transcription.',
    'To transcribe meetings, ask for a transcription deployment too.',
  ],
  'azure.account.note.price': [
    'Le prix est celui du contrat du cabinet, pas un tarif public.',
    'The price is that of the firm’s contract, not a public rate.',
  ],
  'azure.key.title': ['Recevoir la clé et le point de terminaison', 'Receive the key and the endpoint'],
  'azure.key.instruction': [
    'L’administrateur remet la clé de la ressource et l’adresse de son point de terminaison (Endpoint).',
    'The administrator hands over the resource’s key and the address of its endpoint.',
  ],
  'azure.key.expected': [
    'Une clé, et une adresse comme https://ressource.openai.azure.com.',
    'A key, and an address such as https://resource.openai.azure.com.',
  ],
  'azure.key.confirmation': [
    'La clé et le point de terminaison sont entre vos mains',
    'The key and the endpoint are in your hands',
  ],
  'azure.key.note.endpoint': [
    'Quillbeam demande les deux, car une clé Azure ne dit pas à quelle ressource elle appartient.',
    'Quillbeam asks for both, because an Azure key does not say which resource it belongs to.',
  ],
  'azure.test.title': ['Coller la clé et essayer', 'Paste the key and run the test'],
  'azure.test.instruction': [
    'Collez la clé et le point de terminaison dans Quillbeam, puis lancez l’essai sur le chantier de démonstration.',
    'Paste the key and the endpoint into Quillbeam, then run the test on the demonstration site.',
  ],
  'azure.test.expected': [
    'L’écran « Vérifier, puis activer ». Si la clé en remplace une en service, la ligne « Accès vérifié · Azure OpenAI » le confirme.',
    'The screen “Check, then activate”. If the key replaces one in service, the line “Access verified · Azure OpenAI” confirms it.',
  ],
  'azure.test.confirmation': ['La clé est enregistrée sur ce poste', 'The key is stored on this machine'],
  'azure.test.note.byHand': [
    'Si Azure ne donne pas la liste de vos déploiements, saisissez leur nom dans les « Paramètres techniques », proposés sous le message d’échec.',
    'If Azure does not give the list of your deployments, type their names in the “Technical settings”, offered under the failure message.',
  ],
})
