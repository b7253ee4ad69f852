import { texts } from '../pair.ts'

// The form for a provider's key or a local model's address. Each text in French, then in English.
export const keyForm = texts({
  'provider.question': ['De quel fournisseur vient cette clé ?', 'Which provider is this key from?'],
  'provider.hint': [
    'Une clé de 32 caractères a la même forme chez Mistral et chez Azure OpenAI. Quillbeam ne devine pas : rien n’est envoyé avant votre choix.',
    'A 32-character key has the same shape at Mistral and at Azure OpenAI. Quillbeam does not guess: nothing is sent before you choose.',
  ],
  'key.address': ['Adresse du modèle local', 'Local model address'],
  'key.label': ['Clé d’accès {{brand}} — API key', '{{brand}} API key'],
  'key.labelGeneric': ['Clé d’accès — API key', 'API key'],
  'key.placeholder': ['Collez la clé ici', 'Paste the key here'],
  'key.submit': ['Connecter et essayer sur la démonstration', 'Connect and run the test on the demonstration'],
  'key.submitGeneric': ['Connecter et essayer', 'Connect and run the test'],
  'key.submitting': ['Connexion en cours…', 'Connecting…'],
  'key.endpoint': ['Point de terminaison Azure', 'Azure endpoint'],
  'key.addressHint': [
    'Ollama répond sur ce poste : aucune clé d’accès, aucun compte, aucun frais d’API comptabilisé.',
    'Ollama answers on this machine: no API key, no account, no API charge recorded.',
  ],
  'key.protection': [
    'La clé est enregistrée chiffrée sur ce poste, avec la protection du système. Elle sert à authentifier les appels au fournisseur.',
    'The key is stored encrypted on this machine, with the system’s protection. It is used to authenticate the calls to the provider.',
  ],
  'key.placeholderGeneric': [
    'sk-…, sk-ant-…, clé Mistral ou Azure, http://127.0.0.1:11434',
    'sk-…, sk-ant-…, a Mistral or Azure key, http://127.0.0.1:11434',
  ],
  'key.addressPlaceholder': ['http://127.0.0.1:11434', 'http://127.0.0.1:11434'],
  'key.endpointPlaceholder': ['https://ressource.openai.azure.com', 'https://resource.openai.azure.com'],
  'key.endpointInvalid': [
    'Cette adresse n’est pas un point de terminaison Azure OpenAI : elle doit commencer par https, et son nom finir par .openai.azure.com, .cognitiveservices.azure.com ou .services.ai.azure.com.',
    'This address is not an Azure OpenAI endpoint: it must begin with https, and its name must end in .openai.azure.com, .cognitiveservices.azure.com or .services.ai.azure.com.',
  ],
  'key.notice': [
    'L’essai envoie à {{brand}} un court message puis, si vous le demandez, des extraits du chantier fictif « Résidence Kerprigent ». Ces appels peuvent être facturés.',
    'The test sends {{brand}} a short message and then, if you ask for it, excerpts of the fictional site “Résidence Kerprigent”. These calls may be billed.',
  ],
  'key.yourProvider': ['votre fournisseur', 'your provider'],
  'key.noticeLocal': [
    'L’essai fait relire au modèle local une feuille du chantier fictif « Résidence Kerprigent ». Avec un modèle téléchargé sur ce poste, rien ne quitte la machine.',
    'The test has the local model review a worksheet of the fictional site “Résidence Kerprigent”. With a model downloaded to this machine, nothing leaves it.',
  ],
  'key.noticeElsewhere': [
    'Cette adresse n’est pas celle de ce poste : l’essai, puis les traitements que vous activerez, partiront vers cette autre machine.',
    'This address is not on this machine: the test, and then the treatments that you activate, will go to that other machine.',
  ],
  'key.tryGuide': [
    'Si c’est bien une clé, ouvrez le guide de son fournisseur et collez-la à la dernière étape : Quillbeam saura alors à qui l’envoyer.',
    'If it really is a key, open its provider’s guide and paste it at the last step: Quillbeam will then know where to send it.',
  ],
  'key.checkServer': [
    'Vérifiez qu’Ollama est lancé, et qu’un modèle y est téléchargé.',
    'Check that Ollama is running, and that a model has been downloaded in it.',
  ],
})
