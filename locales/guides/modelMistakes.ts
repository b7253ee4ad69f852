import { texts } from '../pair.ts'

// The note on what a model gets wrong.
export const modelMistakes = texts({
  'literacy.heading': ['Ce que le modèle rate', 'What the model gets wrong'],
  'literacy.lede': [
    'Ces résultats sont des mesures passées, sur des jeux d’essai limités : ni une garantie pour votre chantier, ni un classement des modèles d’aujourd’hui.',
    'These results are past measurements on limited test sets: neither a guarantee for your site nor a ranking of today’s models.',
  ],
  'literacy.does.title': ['Ce que fait le système', 'What the system does'],
  'literacy.does.body': [
    'Quillbeam lit les pièces du dossier et rédige lui-même la première version de chaque feuille, avec ses sources, sans aucun modèle. Le modèle que vous connectez — le vôtre, chez un fournisseur ou sur ce poste — relit ces feuilles, lit les pages scannées, repère les engagements dans les pièces, transcrit l’enregistrement d’une réunion et en tire un brouillon de compte-rendu.\nIl ne voit que le chantier ouvert. Avec un fournisseur distant, voici ce qui quitte ce poste : votre question, le nom et la commune du chantier, le texte des pièces, entier ou en extraits, le registre des actions, les intervenants avec leurs adresses email, votre nom et celui de vos collègues, les pages scannées entières et l’enregistrement entier. Réglages › Traitements dit ce que chaque traitement envoie. La transcription est un réglage à part, et un modèle local servi par Ollama ne transcrit pas.',
    'Quillbeam reads the pieces of the dossier and writes the first version of every worksheet itself, with its sources, without any model. The model that you connect — your own, at a provider or on this machine — reviews those worksheets, reads scanned pages, picks out the commitments in the pieces, transcribes a meeting’s recording and drafts the report from it.\nIt sees only the open site. With a remote provider, this is what leaves this machine: your question, the site’s name and town, the text of the pieces, whole or in excerpts, the action register, the stakeholders with their email addresses, your name and those of your colleagues, whole scanned pages and the whole recording. Settings › Treatments tells what each treatment sends. Transcription is a setting of its own, and a local model served by Ollama does not transcribe.',
  ],

  'literacy.measures': ['Trois mesures', 'Three measurements'],
  'literacy.i1.value': ['1 sur 3', '1 in 3'],
  'literacy.i1.title': [
    'Les mots du chantier échappent à la transcription',
    'French site vocabulary escapes the transcription',
  ],
  'literacy.i1.body': [
    'Le 18 juillet 2026, sur une plateforme retirée depuis, Azure Speech batch a retrouvé environ un terme attendu sur trois dans « f5-jargon », un jeu d’essai de vocabulaire de métier français, dit par une voix de synthèse. Ce service n’est pas proposé dans Quillbeam, où la transcription est celle que vous choisissez. Retenez l’exemple plutôt que le chiffre : vérifiez les noms, les lots et les références avant de diffuser un compte-rendu.',
    'On 18 July 2026, on a platform since retired, Azure Speech batch found about one expected term in three in “f5-jargon”, a test set of French trade vocabulary in synthetic speech. That service is not offered in Quillbeam, where the transcription is whichever you choose. The lesson is the example, not the figure: check names, trades and references before you issue a report.',
  ],
  'literacy.i2.value': ['2 sur 130', '2 in 130'],
  'literacy.i2.title': ['Des citations qui ne tenaient pas', 'Citations that did not hold'],
  'literacy.i2.body': [
    'Le 5 septembre 2026, Azure OpenAI gpt-5-mini a produit environ 130 citations sur « KPR », le dossier de démonstration, un chantier français ; la réparation en a retiré deux. Une citation vérifiée ne prouve pas la phrase qu’elle accompagne : relisez les affirmations face à leurs pièces.',
    'On 5 September 2026, Azure OpenAI gpt-5-mini produced about 130 citations on “KPR”, the demonstration dossier, a French site; repair removed two. A verified citation does not prove the sentence beside it: review the claims against their source pieces.',
  ],
  'literacy.i3.value': ['15 sur 16', '15 of 16'],
  'literacy.i3.title': ['Et ce qui marche', 'And what does work'],
  'literacy.i3.body': [
    'Dans le même essai du 5 septembre 2026, avec le même modèle et le même dossier, quinze questions sur seize ont reçu une réponse avec ses sources, en un temps médian de 31 secondes. La question sur les pénalités a dépassé le budget de traitement, et Quillbeam a gardé sa première version.',
    'In the same test of 5 September 2026, with the same model and the same dossier, fifteen of sixteen questions got an answer with sources, in a median of 31 seconds. The question on penalties went over the processing budget, and Quillbeam kept its first version.',
  ],

  'literacy.human.title': ['Ce que la réparation ne vérifie pas', 'What repair does not check'],
  'literacy.human.body': [
    'Le modèle écrit un texte plausible, pas un texte vérifié. La réparation cherche le passage cité dans la pièce que nomme la citation ; ce qu’elle n’y trouve pas est marqué comme source non vérifiée, à relire. La comparaison ignore les accents, la casse et la ponctuation, et un passage peut être remplacé par celui que la recherche retrouve.\nLa réparation ne vérifie pas que la phrase voisine est juste, ni qu’un nom, un lot ou une échéance est le bon : une feuille sans marque n’est pas une feuille vérifiée. Relisez chaque proposition face à sa pièce, et chaque compte-rendu avant de le diffuser.',
    'The model writes plausible text, not verified text. Repair looks for the cited passage in the piece that the citation names; what it cannot find there is marked as an unverified source, to review. The comparison ignores accents, case and punctuation, and a passage may be replaced by the one that the search finds.\nRepair does not check that the sentence beside the passage is right, nor that a name, a trade or a deadline is the right one: a worksheet without marks is not a verified worksheet. Read every proposal against its source piece, and every report before you issue it.',
  ],
  'literacy.rule': [
    'Aucune proposition n’entre au registre et aucun message ne part sans votre validation. C’est le principe de l’outil, et c’est pourquoi le compte-rendu reste le vôtre : il porte votre signature, pas la nôtre.',
    'No proposal enters the register and no message leaves without your validation. That is the tool’s principle, and it is why the report stays your own: it bears your signature, not ours.',
  ],
})
