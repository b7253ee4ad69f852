import { texts } from '../pair.ts'

// The guide to Ollama. Each text in French, then in English.
export const ollama = texts({
  'entry.ollama.summary': [
    'Un modèle sur ce poste. Installation et performances à vérifier ; pas de transcription.',
    'A model on this machine. Installation and performance to be verified; no transcription.',
  ],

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
