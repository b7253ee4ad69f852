import type { Language } from './text.ts'

/**
 * Names this version of the text: the first 16 digits of the SHA-256 digest of the French text, a line feed and the
 * English text. An acceptance is recorded with it.
 */
export const TERMS_VERSION = '9d8fe1aa3190f9df'

/** The terms of use in full. The two texts say the same, line for line. */
export const TERMS_TEXT: Record<Language, string> = {
  fr: `Quillbeam — Conditions Générales d’Utilisation
==============================================

Septembre 2026

Article 1 - Objet et champ d’application
----------------------------------------

Les présentes conditions régissent l’usage de Quillbeam, application de bureau pour macOS et Windows (le « logiciel »), et du site de son éditeur, https://quillbeam.example. Le logiciel est publié par l’éditeur dont l’identité figure dans les mentions légales de ce site.

Le logiciel s’adresse aux professionnels de la coordination de chantier agissant dans le cadre de leur métier. Il n’est pas proposé aux consommateurs.

Les conditions s’affichent au premier lancement et l’application ne s’ouvre qu’une fois qu’elles sont acceptées. Leur texte complet y est présenté, et une copie peut en être enregistrée avant d’accepter. Le poste conserve la version acceptée, la langue, la date et la version du logiciel.

Lorsque le logiciel a été obtenu d’une autre manière, son installation ou son utilisation vaut acceptation des présentes conditions.

Un accord écrit signé avec l’éditeur prévaut sur les présentes conditions.

Article 2 - Description du service
----------------------------------

Le logiciel réunit les fonctions suivantes :
  — l’indexation et la lecture du dossier d’un chantier, sur le poste de l’utilisateur ;
  — des feuilles de travail qui répondent à une question et citent leurs sources ;
  — un registre d’actions, dont chaque modification proposée est validée par une personne ;
  — des relances et des comptes-rendus de réunion, diffusés en PDF ;
  — l’enregistrement et la transcription d’une réunion de chantier ;
  — la liaison facultative avec la boîte Microsoft 365 du cabinet, pour relever les messages d’un chantier et en envoyer ;
  — le travail avec le fournisseur de modèle que l’utilisateur choisit, ou avec un modèle local.

Une application mobile de saisie sur le terrain ne fait pas partie du logiciel.

Article 3 - Droit d’utilisation et bêta publique
------------------------------------------------

Droit d’utilisation

L’éditeur accorde à l’utilisateur un droit d’utilisation personnel, non exclusif et non cessible, pour les besoins internes de son activité.

Bêta publique

Pendant la bêta publique, gratuite :
  — le logiciel est fourni en l’état ;
  — aucune assistance n’est garantie ;
  — le fournisseur de modèle est celui de l’utilisateur, qui le choisit et le paie ;
  — l’application se met à jour d’elle-même.

L’utilisateur conserve, en parallèle et pendant toute la bêta, la méthode de travail qu’il suivait auparavant.

L’utilisateur ne peut ni revendre, ni louer, ni redistribuer le logiciel, ni en contourner les protections, ni le décompiler au-delà de ce que la loi autorise, ni s’en servir pour nuire à des tiers.

Article 4 - Prérequis et services extérieurs
--------------------------------------------

L’ordinateur, la connexion à internet et leurs coûts sont à la charge de l’utilisateur.

Les traitements par un modèle d’IA passent par le fournisseur que l’utilisateur choisit, configure et paie directement (Azure OpenAI, OpenAI, Anthropic, Mistral, OpenRouter), ou par un modèle local (Ollama). La liaison avec la messagerie demande un compte Microsoft 365.

OpenRouter est un routeur : il transmet chaque demande à un fournisseur de son choix. L’application joint à chacun de ces appels la demande de ne rien conserver et de n’entraîner aucun modèle avec son contenu.

L’éditeur n’est partie à aucun des contrats qui lient l’utilisateur à ces services.

Article 5 - Absence de compte
-----------------------------

L’application ne demande aucun compte auprès de l’éditeur. Les identifiants et les clés des services extérieurs sont ceux de l’utilisateur ; ils sont conservés sur son poste, sous sa responsabilité.

Article 6 - Obligations de l’utilisateur
----------------------------------------

L’utilisateur s’engage à :
  — faire du logiciel un usage conforme à la loi ;
  — informer les personnes présentes et obtenir leur accord avant d’enregistrer une réunion ;
  — remplir, envers les personnes nommées dans les documents de ses chantiers, les obligations d’un responsable de traitement de données personnelles ;
  — vérifier tout ce qu’un modèle a aidé à produire avant de le diffuser, de le signer ou d’agir en conséquence ;
  — protéger l’accès à son poste et sauvegarder ses dossiers ;
  — respecter la propriété intellectuelle des tiers.

Article 7 - Données et documents de l’utilisateur
-------------------------------------------------

Les dossiers de chantier, les feuilles de travail, les registres, les comptes-rendus et les enregistrements restent sur le poste de l’utilisateur. L’éditeur n’y a pas accès, n’en détient aucune copie et n’acquiert aucun droit sur eux.

Les documents d’un dossier peuvent appartenir à des tiers ; l’utilisateur s’assure qu’il peut les employer.

Les documents que l’utilisateur adresse à l’éditeur pour une demande d’assistance ne servent qu’à cette demande.

La politique de confidentialité de l’éditeur est publiée sur https://quillbeam.example/fr/privacy-policy.

Article 8 - Intelligence artificielle
-------------------------------------

Selon les traitements que l’utilisateur active, un modèle lit des scans et des photos, relève les engagements pris par écrit, rédige des feuilles de travail, transcrit des réunions et prépare des comptes-rendus.

L’utilisateur est informé qu’il interagit avec un système d’IA. Les documents produits avec l’aide d’un modèle le mentionnent.

Les résultats d’un modèle sont des propositions : aucun ne modifie le registre et aucun message ne part avant que l’utilisateur l’ait validé.

L’éditeur ne garantit ni l’exactitude ni l’exhaustivité des contenus générés.

L’empreinte calculée à la diffusion d’un compte-rendu porte sur son contenu figé. Elle permet de constater que ce contenu n’a pas changé ; elle ne prouve ni sa date, ni son auteur, ni sa véracité.

Article 9 - Propriété intellectuelle
------------------------------------

Le logiciel et ses marques appartiennent à l’éditeur.

Les composants libres restent soumis à leurs propres licences, dont la liste accompagne l’application.

L’éditeur ne cite l’utilisateur comme référence qu’avec son accord écrit.

Article 10 - Mises à jour et évolutions
---------------------------------------

L’application cherche une mise à jour à son lancement, puis toutes les six heures. Elle la télécharge d’elle-même et l’installe quand l’utilisateur le décide ou, à défaut, à la fermeture.

Les changements de fonctions sont décrits dans les notes de version.

Article 11 - Garantie et responsabilité
---------------------------------------

Pendant la bêta, le logiciel est fourni en l’état, sans garantie d’aucune sorte.

En dehors de la bêta, l’éditeur s’engage à fournir le logiciel avec le soin attendu d’un professionnel et à corriger dans un délai raisonnable les défauts qui lui sont signalés.

L’utilisateur répond seul de ce qu’il diffuse, de ce qu’il signe et des décisions qu’il prend sur le chantier.

L’éditeur ne répond pas des dommages indirects, tels que la perte de chiffre d’affaires, de clientèle ou de données, ou un retard de chantier.

Sa responsabilité totale est limitée aux sommes que l’utilisateur lui a versées au cours des douze mois précédents ou, si le logiciel est gratuit, à cent euros. Cette limite ne s’applique ni à la faute lourde ou intentionnelle, ni aux dommages corporels.

Article 12 - Confidentialité
----------------------------

Chaque partie garde confidentielles les informations non publiques qu’elle reçoit de l’autre. L’éditeur n’accède jamais aux dossiers de l’utilisateur.

Article 13 - Données personnelles
---------------------------------

L’utilisateur est responsable du traitement des données personnelles contenues dans ses dossiers de chantier. L’éditeur, qui n’y a pas accès, n’en est pas le sous-traitant.

Si l’éditeur devait un jour traiter de telles données pour le compte de l’utilisateur, un accord de sous-traitance serait d’abord conclu.

Les données que l’éditeur traite pour son propre compte sont décrites dans sa politique de confidentialité.

Article 14 - Durée, résiliation et sortie
-----------------------------------------

Les conditions s’appliquent aussi longtemps que le logiciel est utilisé. Chaque partie peut y mettre fin lorsque l’autre manque gravement à ses obligations et n’y remédie pas dans les trente jours d’une mise en demeure.

À la fin du contrat, les données de l’utilisateur restent chez lui, sous forme de fichiers lisibles sans l’application.

Article 15 - Force majeure
--------------------------

Aucune partie ne répond d’un manquement dû à un cas de force majeure au sens de l’article 1218 du Code civil.

Article 16 - Modification des conditions
----------------------------------------

Une modification des conditions est annoncée dans les notes de version et sur le site de l’éditeur, trente jours avant de s’appliquer. L’utilisateur qui la refuse cesse d’utiliser le logiciel avant cette date.

Article 17 - Cession du contrat
-------------------------------

L’utilisateur ne peut céder le contrat sans l’accord écrit de l’éditeur. L’éditeur peut le céder à la société qui reprendrait le logiciel, après en avoir informé l’utilisateur.

Article 18 - Droit applicable et juridiction
--------------------------------------------

Les présentes conditions sont soumises au droit français. À défaut d’accord amiable, tout litige relève des tribunaux compétents du siège de l’éditeur.

Article 19 - Contact
--------------------

Toute question relative aux présentes conditions peut être posée par le formulaire de contact de l’éditeur, sur https://quillbeam.example/fr/contact.
`,
  en: `Quillbeam — Terms of Use
========================

September 2026

Article 1 - Purpose and scope
-----------------------------

These terms govern the use of Quillbeam, a desktop application for macOS and Windows (the “software”), and of its publisher’s website, https://quillbeam.example. The software is published by the company identified in the legal notice of that site (the “publisher”).

The software is meant for site-coordination professionals acting in the course of their trade. It is not offered to consumers.

The terms are shown at the first launch, and the application opens only once they are accepted. Their full text is presented there, and a copy can be saved before accepting. The computer keeps a record of the accepted version, the language, the date and the version of the software.

Where the software was obtained in another way, installing or using it amounts to accepting these terms.

A written agreement signed with the publisher takes precedence over these terms.

Article 2 - Description of the service
--------------------------------------

The software brings together the following functions:
  — indexing and reading the folder of a building site, on the user’s computer;
  — worksheets that answer a question and cite their sources;
  — an action register, in which a person validates every proposed change;
  — reminders and meeting reports, issued as PDF;
  — recording and transcribing a site meeting;
  — an optional link to the firm’s Microsoft 365 mailbox, to collect the messages of a site and to send from it;
  — working with the model provider that the user chooses, or with a local model.

A mobile companion for capture in the field is not part of the software.

Article 3 - Right of use and public beta
----------------------------------------

Right of use

The publisher grants the user a personal, non-exclusive and non-transferable right to use the software for the internal needs of their practice.

Public beta

During the public beta, which is free of charge:
  — the software is provided as is;
  — no support is guaranteed;
  — the model provider is the user’s own, chosen and paid by them;
  — the application updates itself.

Throughout the beta, the user keeps their earlier working method running alongside.

The user may not resell, rent or redistribute the software, circumvent its protections, decompile it beyond what the law allows, or use it to harm others.

Article 4 - Prerequisites and outside services
----------------------------------------------

The computer, the internet connection and their costs are borne by the user.

Processing by an AI model goes through the provider that the user chooses, configures and pays directly (Azure OpenAI, OpenAI, Anthropic, Mistral, OpenRouter), or through a local model (Ollama). The link to the mailbox requires a Microsoft 365 account.

OpenRouter is a router: it passes each request on to a provider of its own choosing. The application attaches to every such call the request that nothing be retained and that no model be trained on its content.

The publisher is no party to the contracts between the user and these services.

Article 5 - No account
----------------------

The application needs no account with the publisher. The credentials and keys of the outside services are the user’s own; they are kept on their computer, under their responsibility.

Article 6 - The user’s obligations
----------------------------------

The user undertakes to:
  — use the software lawfully;
  — inform the people present and obtain their agreement before recording a meeting;
  — fulfil the data-protection duties of a controller towards the people named in the documents of their sites;
  — check whatever a model helped to produce before issuing it, signing it or acting on it;
  — secure their computer and back up their folders;
  — respect the intellectual property of third parties.

Article 7 - The user’s data and documents
-----------------------------------------

Site folders, worksheets, registers, reports and recordings stay on the user’s computer. The publisher has no access to them, holds no copy of them and acquires no right over them.

The documents in a folder may belong to third parties; the user makes sure that they are entitled to use them.

Documents that the user sends to the publisher for a support request are used for that request alone.

The publisher’s privacy policy is available at https://quillbeam.example/en/privacy-policy.

Article 8 - Artificial intelligence
-----------------------------------

Depending on the treatments that the user activates, a model reads scans and photos, picks out the commitments made in writing, drafts worksheets, transcribes meetings and prepares reports.

The user is told that they are interacting with an AI system. Documents made with the help of a model say so.

The results of a model are proposals: none changes the register, and no message leaves, before the user has validated it.

The publisher does not warrant that generated content is accurate or complete.

The fingerprint taken when a report is issued covers its frozen content. It shows whether that content has changed; it proves neither its date, nor its author, nor that it is true.

Article 9 - Intellectual property
---------------------------------

The software and its trade marks belong to the publisher.

Open-source components remain under their own licences, the list of which comes with the application.

The publisher names the user as a reference only with their written consent.

Article 10 - Updates and changes
--------------------------------

The application checks for an update at launch and every six hours after that. It downloads the update by itself and installs it when the user chooses or, failing that, when it closes.

Changes of features are described in the release notes.

Article 11 - Warranty and liability
-----------------------------------

During the beta, the software is provided as is, without warranty of any kind.

Outside the beta, the publisher undertakes to provide the software with the care expected of a professional and to correct reported defects within a reasonable time.

The user alone answers for what they issue, for what they sign and for the decisions they take on site.

The publisher is not liable for indirect damage, such as loss of turnover, of customers or of data, or a delay on site.

Its total liability is limited to the sums that the user paid to it over the preceding twelve months or, where the software is free, to one hundred euros. This limit applies neither to gross or wilful misconduct nor to personal injury.

Article 12 - Confidentiality
----------------------------

Each party keeps confidential the non-public information that it receives from the other. The publisher never accesses the user’s folders.

Article 13 - Personal data
--------------------------

The user is the controller of the personal data held in their site folders. The publisher, which has no access to them, is not a processor of that data.

Should the publisher ever have to process such data on the user’s behalf, a data-processing agreement would be concluded first.

The data that the publisher processes on its own account is described in its privacy policy.

Article 14 - Term, termination and exit
---------------------------------------

The terms apply for as long as the software is used. Either party may end them when the other commits a material breach and does not remedy it within thirty days of formal notice.

When the contract ends, the user’s data stays with the user, as files that can be read without the application.

Article 15 - Force majeure
--------------------------

Neither party is liable for a failure caused by force majeure within the meaning of article 1218 of the French Civil Code.

Article 16 - Changes to the terms
---------------------------------

A change to the terms is announced in the release notes and on the publisher’s website thirty days before it applies. A user who refuses it stops using the software before that date.

Article 17 - Assignment of the contract
---------------------------------------

The user may not assign the contract without the publisher’s written consent. The publisher may assign it to a company that takes over the software, after informing the user.

Article 18 - Governing law and jurisdiction
-------------------------------------------

These terms are governed by French law. Failing an amicable settlement, any dispute falls to the competent courts of the publisher’s registered office.

Article 19 - Contact
--------------------

Any question about these terms can be put through the publisher’s contact form, at https://quillbeam.example/en/contact.
`,
}
