import { texts } from '../pair.ts'

// The three short guides.
export const advanced = texts({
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

  'anthropic.prepare.lead': [
    'Anthropic relit les feuilles, mais ne transcrit pas les enregistrements dans Quillbeam : pour tirer un compte-rendu d’une réunion enregistrée, il vous faudra un second fournisseur.',
    'Anthropic reviews the worksheets, but does not transcribe recordings in Quillbeam: to draw a report from a recorded meeting, you will need a second provider.',
  ],
  'anthropic.account.title': ['Ouvrir le compte et activer la facturation', 'Open the account and enable billing'],
  'anthropic.account.instruction': [
    'Créez le compte avec l’adresse email du cabinet, achetez du crédit, puis fixez le plafond de dépense.',
    'Create the account with the firm’s email address, buy credit, then set the spending limit.',
  ],
  'anthropic.account.expected': [
    'La console affiche un crédit disponible et un plafond mensuel.',
    'The console shows available credit and a monthly limit.',
  ],
  'anthropic.account.confirmation': [
    'Le compte est ouvert et la facturation activée',
    'The account is open and billing is enabled',
  ],
  'anthropic.account.fallback': [
    'Ouvrez « Settings », puis « Billing » et « Limits ».',
    'Open “Settings”, then “Billing” and “Limits”.',
  ],
  'anthropic.account.note.noTranscription': [
    'Pas de transcription des enregistrements avec ce fournisseur.',
    'No transcription of recordings with this provider.',
  ],
  'anthropic.key.title': ['Créer la clé d’accès', 'Create the API key'],
  'anthropic.key.instruction': [
    'La clé est un long mot de passe, avec lequel Quillbeam se présente chez Anthropic. Créez-en une nommée « Quillbeam » et copiez-la aussitôt.',
    'The key is a long password with which Quillbeam identifies itself to Anthropic. Create one named “Quillbeam” and copy it at once.',
  ],
  'anthropic.key.expected': ['La clé s’affiche une seule fois, en entier.', 'The key is shown only once, in full.'],
  'anthropic.key.confirmation': ['La clé est créée et copiée', 'The key is created and copied'],
  'anthropic.key.fallback': ['Ouvrez « Settings », puis « API keys ».', 'Open “Settings”, then “API keys”.'],
  'anthropic.test.title': ['Coller la clé et essayer', 'Paste the key and run the test'],
  'anthropic.test.instruction': [
    'Collez la clé dans Quillbeam, puis lancez l’essai sur le chantier de démonstration.',
    'Paste the key into Quillbeam, then run the test on the demonstration site.',
  ],
  'anthropic.test.expected': [
    'L’écran « Vérifier, puis activer ». Si la clé en remplace une en service, la ligne « Accès vérifié · Anthropic » le confirme.',
    'The screen “Check, then activate”. If the key replaces one in service, the line “Access verified · Anthropic” confirms it.',
  ],
  'anthropic.test.confirmation': ['La clé est enregistrée sur ce poste', 'The key is stored on this machine'],

  'ollama.prepare.lead': [
    'Ollama est un programme qui fait tourner un modèle sur ce poste : ni compte, ni clé, ni frais d’API comptabilisés. En revanche, l’installation et les performances sont à vérifier sur votre machine.',
    'Ollama is a program that runs a model on this machine: no account, no key, no recorded API charge. In return, installation and performance have to be verified on your own machine.',
  ],
  'ollama.account.title': ['Installer et lancer Ollama', 'Install and start Ollama'],
  'ollama.account.instruction': [
    'Installez Ollama et lancez-le, puis téléchargez un modèle qui sait écrire en français, par exemple qwen3 : choisissez-le dans la liste des modèles, à côté du champ de message, ou tapez « ollama pull qwen3 » dans un terminal. Évitez ceux dont le nom finit par « cloud » : ils ne tournent pas sur ce poste.',
    'Install Ollama and start it, then download a model that can write French, for example qwen3: choose it in the list of models beside the message field, or type “ollama pull qwen3” in a terminal. Avoid those whose name ends in “cloud”: they do not run on this machine.',
  ],
  'ollama.account.expected': [
    'Le modèle figure dans la liste d’Ollama, et l’adresse http://127.0.0.1:11434 répond dans votre navigateur.',
    'The model is in Ollama’s list, and the address http://127.0.0.1:11434 answers in your browser.',
  ],
  'ollama.account.confirmation': [
    'Ollama est installé et le modèle téléchargé',
    'Ollama is installed and the model is downloaded',
  ],
  'ollama.account.fallback': [
    'Sur ollama.com, ouvrez la page de téléchargement (Download) pour macOS, Windows ou Linux.',
    'On ollama.com, open the download page for macOS, Windows or Linux.',
  ],
  'ollama.account.note.noFees': [
    'Aucun frais d’API n’est comptabilisé : le calcul se fait sur ce poste.',
    'No API charge is recorded: the computing happens on this machine.',
  ],
  'ollama.account.note.performance': [
    'La qualité et la vitesse dépendent de la machine : une feuille peut demander plusieurs minutes. Mesurez sur le chantier de démonstration avant de compter dessus pour une réunion.',
    'Quality and speed depend on the machine: a worksheet may take several minutes. Measure on the demonstration site before you count on it for a meeting.',
  ],
  'ollama.test.title': ['Choisir le modèle et essayer', 'Choose the model and run the test'],
  'ollama.test.instruction': [
    'Gardez l’adresse http://127.0.0.1:11434, celle d’Ollama sur ce poste, puis lancez l’essai. Quillbeam choisit parmi les modèles téléchargés ; le premier chargement peut prendre deux minutes.',
    'Keep the address http://127.0.0.1:11434, which is Ollama’s on this machine, then run the test. Quillbeam chooses among the downloaded models; the first loading may take two minutes.',
  ],
  'ollama.test.expected': [
    'L’écran « Vérifier, puis activer », avec le nom du modèle et la mention « sur ce poste ». Si ce modèle est déjà en service, la ligne « Accès vérifié · Ollama — local » le confirme.',
    'The screen “Check, then activate”, with the model’s name and the words “on this device”. If that model is in service already, the line “Access verified · Ollama — local” confirms it.',
  ],
  'ollama.test.confirmation': ['Le modèle local répond', 'The local model answers'],
  'ollama.test.note.noTranscription': [
    'Un modèle local ne transcrit pas les enregistrements.',
    'A local model does not transcribe recordings.',
  ],
})
