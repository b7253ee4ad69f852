import { texts } from './pair.ts'

// The action register and the site's stakeholders. Each text in French, then in English.
export const register = texts({
  eyebrow: ['{{code}} — registre perpétuel', '{{code}} — perpetual register'],
  title: ['Registre d’actions', 'Action register'],
  intro: [
    'Les actions non soldées se reportent de compte-rendu en compte-rendu, avec leur chaîne de reports. Cliquez une référence pour demander au dossier ce qu’il en dit.',
    'Open actions carry over from report to report, with their chain of postponements. Click a reference to ask the dossier what it says about it.',
  ],

  'export.title': ['Le registre en classeur Excel', 'The register as an Excel workbook'],
  'export.webTitle': ['Dans l’application', 'In the application'],
  'export.webDetail': ['L’export passe par la fenêtre native.', 'The export goes through the native window.'],
  'export.action': ['Exporter (.xlsx)', 'Export (.xlsx)'],
  'export.failedTitle': ['Registre non exporté', 'Register not exported'],
  'export.placeRefused': [
    'Choisissez un endroit en dehors des chantiers archivés et des données de Quillbeam.',
    'Choose a place outside the archived sites and Quillbeam’s own data.',
  ],
  'export.notWritten': [
    'Le classeur n’a pas pu être écrit à cet endroit. Il est peut-être ouvert dans un autre programme, ou protégé.',
    'The workbook could not be written there. It may be open in another program, or protected.',
  ],

  'stats.open': ['Ouvertes', 'Open'],
  'stats.late': ['En retard', 'Late'],
  'stats.postponed': ['Reportées ≥ 2', 'Postponed ≥ 2'],
  'stats.closed': ['Soldées', 'Closed'],

  'filter.label': ['Statut', 'Status'],
  'filter.open': ['Ouvertes', 'Open'],
  'filter.late': ['En retard', 'Late'],
  'filter.closed': ['Soldées', 'Closed'],
  'filter.all': ['Toutes', 'All'],
  allTrades: ['Tous les lots', 'All trades'],

  openedManually: ['ouverte à la main', 'opened by hand'],
  openedIn: ['ouverte {{ref}}', 'opened {{ref}}'],
  openedAfter: ['ouverte après {{ref}}', 'opened after {{ref}}'],
  imported: ['importée du registre', 'imported from the register'],
  postponedTimes: ['reportée ×{{n}}', 'postponed ×{{n}}'],
  closedIn: ['soldée {{ref}}', 'closed {{ref}}'],
  closedAfter: ['soldée après {{ref}}', 'closed after {{ref}}'],
  viaEmail: ['via email', 'via email'],

  'edit.title': ['Corriger, reporter ou solder à la main', 'Correct, postpone or close by hand'],
  'edit.hint': [
    'Une nouvelle échéance s’enregistre comme un report (chaîne conservée) ; le texte, le responsable et le lot se corrigent sans report.',
    'A new deadline is recorded as a postponement (chain kept); the text, the owner and the trade are corrected without one.',
  ],
  updated: ['{{ref}} corrigée', '{{ref}} corrected'],
  closeAction: ['Solder', 'Close the action'],
  'field.description': ['Action', 'Action'],
  'field.owner': ['Responsable', 'Owner'],
  'field.trade': ['Lot', 'Trade'],
  'field.deadline': ['Échéance', 'Deadline'],
  'field.deadlinePostponed': ['Échéance · report', 'Deadline · postponement'],

  'refused.title': ['Registre inchangé', 'Register unchanged'],
  'refused.notOpen': ['{{ref}} n’est plus ouverte au registre.', '{{ref}} is no longer open in the register.'],

  empty: [
    'Aucune action inscrite au registre. Les engagements extraits de vos documents sont proposés à votre validation avant leur inscription.',
    'No action recorded in the register. Commitments extracted from your documents are proposed for your validation before they are recorded.',
  ],
  emptyFilter: ['Aucune action pour ce filtre.', 'No action for this filter.'],

  'new.failedTitle': ['Action non ouverte', 'Action not opened'],
  'new.failedDetail': [
    'Il faut une description et une échéance valide.',
    'A description and a valid deadline are needed.',
  ],
  'new.opened': ['{{ref}} ouverte', '{{ref}} opened'],
  'new.label': ['Nouvelle action', 'New action'],
  'new.placeholder': ['Décidée au téléphone, sur site…', 'Decided on the phone, on site…'],
  'new.ownerPlaceholder': ['Entreprise', 'Contractor'],
  'new.submit': ['Ouvrir', 'Open'],

  'stakeholders.title': ['Intervenants', 'Stakeholders'],
  'stakeholders.meta': ['{{n}} · les relances partent à ces adresses', '{{n}} · reminders go to these addresses'],
  'stakeholders.action_one': ['{{count}} action', '{{count}} action'],
  'stakeholders.action_other': ['{{count}} actions', '{{count}} actions'],
  'stakeholders.contactAria': ['Contact — {{company}}', 'Contact — {{company}}'],
  'stakeholders.emailAria': ['Adresse email — {{company}}', 'Email address — {{company}}'],
  'stakeholders.emailPlaceholder': ['contact@entreprise.example', 'contact@company.example'],
  'stakeholders.unread': [
    'Personne ne lit cette boîte : rien n’y sera envoyé.',
    'Nobody reads this mailbox: nothing will be sent there.',
  ],
  'stakeholders.removeTitle': ['Retirer l’intervenant', 'Remove the stakeholder'],
  'stakeholders.remove': ['Retirer', 'Remove'],
  'stakeholders.empty': [
    'Aucun intervenant — ils arrivent avec le registre importé, ou ci-dessous.',
    'No stakeholder — they come with the imported register, or below.',
  ],
  'stakeholders.offer': ['Prendre {{email}} pour {{company}}', 'Take {{email}} for {{company}}'],
  'stakeholders.offerAll': [
    'Prendre les {{count}} adresses au nom de leur entreprise',
    'Take the {{count}} addresses that bear their firm’s name',
  ],
  'stakeholders.offerSubject': ['dans « {{subject}} »', 'in “{{subject}}”'],
  'stakeholders.added': ['Intervenant ajouté', 'Stakeholder added'],
  'stakeholders.company': ['Entreprise', 'Company'],
  'stakeholders.contact': ['Contact', 'Contact'],
  'stakeholders.email': ['Adresse email', 'Email address'],
  'stakeholders.add': ['Ajouter', 'Add'],
  'stakeholders.failedTitle': ['Intervenant non ajouté', 'Stakeholder not added'],
  'stakeholders.failedDetail': ['Il faut le nom d’une entreprise.', 'The name of a company is needed.'],

  'emptyDoors.enter': ['Saisir une action', 'Enter an action'],
  'emptyDoors.enterDetail': [
    'Une action décidée au téléphone ou sur site s’ouvre directement ci-dessous.',
    'An action decided by phone or on site opens directly below.',
  ],
  'emptyDoors.workbookDetail': [
    'Un classeur .xlsx rangé dans le dossier du chantier est lu et ses lignes rejoignent le registre.',
    'An .xlsx workbook filed in the site folder is read and its rows join the register.',
  ],
  'emptyDoors.model': ['Connecter un modèle', 'Connect a model'],
  'emptyDoors.modelDetail': [
    'Un modèle relève les engagements de vos pièces et vous les propose. Dès que vous l’activez, il lit celles datées à partir du {{since}} (comptes-rendus : trois semaines), puis chaque nouvelle.',
    'A model picks up the commitments in your pieces and proposes them to you. As soon as you activate it, it reads those dated from {{since}} on (minutes: three weeks), then each new one.',
  ],
  'emptyDoors.modelAtWorkDetail': [
    'Votre modèle lit les pièces datées à partir du {{since}} (comptes-rendus : trois semaines), puis chaque nouvelle, et vous propose les engagements qu’il y relève.',
    'Your model reads the pieces dated from {{since}} on (minutes: three weeks), then each new one, and proposes the commitments that it finds there.',
  ],
  'emptyDoors.enterTitle': ['Une action décidée hors réunion', 'An action decided outside a meeting'],
  'emptyDoors.workbookTitle': ['Votre registre Excel existant', 'Your existing Excel register'],
  'emptyDoors.modelTitle': ['Les engagements écrits dans vos pièces', 'The commitments written in your documents'],

  'held.title': ['Des actions attendent une réponse', 'Some actions are waiting on an answer'],
  'held.ambiguous': [
    "Dans {{file}}, une échéance s'écrit « {{sample}} ». Rien dans le fichier ne dit si c'est le jour ou le mois qui vient en premier, et les deux se lisent. {{count}} action(s) attendent : elles ne sont pas au registre.",
    'In {{file}}, a deadline is written “{{sample}}”. Nothing in the file says whether the day or the month comes first, and both read. {{count}} action(s) are waiting: they are not in the register.',
  ],
  'held.conflicting': [
    "Dans {{file}}, deux échéances se contredisent : « {{first}} » ne peut être que jour d'abord, « {{second}} » que mois d'abord. Le classeur mélange deux formats : aucune lecture ne rend les deux justes. Corrigez le fichier et redéposez-le. {{count}} action(s) attendent.",
    'In {{file}}, two deadlines contradict each other: “{{first}}” can only be day-first, “{{second}}” only month-first. The workbook mixes two formats, so no single reading makes both right. Correct the file and drop it in again. {{count}} action(s) are waiting.',
  ],
  'held.mails_one': [
    '{{count}} email attend aussi, pour que ses promesses rejoignent leurs actions. Sans réponse de votre part, il est lu au bout d’un jour.',
    '{{count}} email is waiting too, so that its promises join their actions. Without your answer it is read after a day.',
  ],
  'held.mails_other': [
    '{{count}} emails attendent aussi, pour que leurs promesses rejoignent leurs actions. Sans réponse de votre part, ils sont lus au bout d’un jour.',
    '{{count}} emails are waiting too, so that their promises join their actions. Without your answer they are read after a day.',
  ],
  'held.dayFirst': ["Jour d'abord — {{example}}", 'Day first — {{example}}'],
  'held.monthFirst': ["Mois d'abord — {{example}}", 'Month first — {{example}}'],
  'held.dismiss': ['Ne pas importer', 'Do not import'],
  'held.imported': ['{{count}} action(s) importée(s)', '{{count}} action(s) imported'],

  'lists.count': [
    'Listes du dossier : {{isIn}} au registre, {{out}} hors registre',
    'Lists in the folder: {{isIn}} in the register, {{out}} left out',
  ],
  'lists.question_one': ['Ce classeur contient-il des actions ?', 'Does this workbook hold actions?'],
  'lists.question_other': ['Ces classeurs contiennent-ils des actions ?', 'Do these workbooks hold actions?'],
  'lists.further_one': [
    'Cette liste est entrée au registre : relances et comptes-rendus en reprendront les lignes. La gardez-vous ?',
    'This list has come into the register, and reminders and reports will carry its lines. Do you keep it?',
  ],
  'lists.further_other': [
    'Ces listes sont entrées au registre : relances et comptes-rendus en reprendront les lignes. Lesquelles gardez-vous ?',
    'These lists have come into the register, and reminders and reports will carry their lines. Which do you keep?',
  ],
  'lists.keep': ['Garder au registre', 'Keep in the register'],
  'lists.sayFirst': ['Dites d’abord quelles listes vous gardez', 'First say which lists you keep'],
  'lists.waiting': [
    'Une question sur les listes du dossier vous attend',
    'A question about the folder’s lists is waiting for you',
  ],
  'lists.bringIn': ['Reprendre au registre', 'Bring into the register'],
  'lists.leaveOut': ['Laisser de côté', 'Leave it out'],
  'lists.takeOut': ['Retirer du registre', 'Take out of the register'],
  'lists.lines_one': ['{{count}} ligne', '{{count}} line'],
  'lists.lines_other': ['{{count}} lignes', '{{count}} lines'],
  'lists.open_one': ['{{count}} ouverte', '{{count}} open'],
  'lists.open_other': ['{{count}} ouvertes', '{{count}} open'],
  'lists.columns': [
    'Colonnes lues — à faire : {{what}} · qui : {{who}} · délai : {{deadline}} · état : {{state}}',
    'Columns read — to do: {{what}} · who: {{who}} · due: {{deadline}} · state: {{state}}',
  ],
  'lists.noColumn': ['aucune', 'none'],
  'lists.copyOf': ['copie de {{list}}', 'copy of {{list}}'],
  'lists.copies_one': ['{{name}} et {{count}} autre', '{{name}} and {{count}} other'],
  'lists.copies_other': ['{{name}} et {{count}} autres', '{{name}} and {{count}} others'],
  'lists.newLines_one': ['{{count}} ligne nouvelle', '{{count}} new line'],
  'lists.newLines_other': ['{{count}} lignes nouvelles', '{{count}} new lines'],
  'lists.laterDays_one': ['{{count}} échéance plus tardive', '{{count}} later deadline'],
  'lists.laterDays_other': ['{{count}} échéances plus tardives', '{{count}} later deadlines'],
  'lists.savedSince': ['enregistrée après elle', 'saved after it'],
  'lists.isCopy': ['Une copie : reprendre ses lignes nouvelles', 'A copy: bring in its new lines'],
  'lists.goesOn': ['Ma liste continue dans ce fichier', 'My list goes on in this file'],
  'lists.unread': ['Classeur non lu', 'Workbook not read'],
  'lists.unreadDetail': [
    '{{name}} n’a pas pu être ouvert. Fermez-le s’il est ouvert ailleurs, puis réessayez.',
    '{{name}} could not be opened. Close it if it is open elsewhere, then try again.',
  ],
  'lists.isOwn': ['Une autre liste : la reprendre entière', 'Another list: bring it in whole'],
  'lists.changed_one': [
    '{{count}} ligne diffère du registre : {{refs}}.',
    '{{count}} line differs from the register: {{refs}}.',
  ],
  'lists.changed_other': [
    '{{count}} lignes diffèrent du registre : {{refs}}.',
    '{{count}} lines differ from the register: {{refs}}.',
  ],
  'lists.done_one': ['{{refs}} est soldée dans {{name}}.', '{{refs}} is marked done in {{name}}.'],
  'lists.done_other': ['{{refs}} sont soldées dans {{name}}.', '{{refs}} are marked done in {{name}}.'],
  'lists.ticked_one': ['{{refs}} est cochée dans {{name}}, une copie.', '{{refs}} is ticked off in {{name}}, a copy.'],
  'lists.ticked_other': [
    '{{refs}} sont cochées dans {{name}}, une copie.',
    '{{refs}} are ticked off in {{name}}, a copy.',
  ],
  'lists.gone_one': [
    '{{refs}} ne figure plus sous ces mots dans {{name}}.',
    '{{refs}} is no longer in {{name}} in these words.',
  ],
  'lists.gone_other': [
    '{{refs}} ne figurent plus sous ces mots dans {{name}}.',
    '{{refs}} are no longer in {{name}} in these words.',
  ],
  'lists.agree': ['Solder au registre', 'Close in the register'],
  'lists.more_one': ['… et {{count}} autre ligne', '… and {{count}} more line'],
  'lists.more_other': ['… et {{count}} autres lignes', '… and {{count}} more lines'],
  'lists.takenIn': ['Liste reprise au registre', 'List brought into the register'],
  'lists.takenOut': ['Liste retirée du registre', 'List taken out of the register'],
  'lists.removed_one': ['{{count}} action retirée.', '{{count}} action taken out.'],
  'lists.removed_other': ['{{count}} actions retirées.', '{{count}} actions taken out.'],
  'lists.kept': [
    'Restent celles que vous avez traitées depuis : {{refs}}.',
    'Those that were dealt with since stay: {{refs}}.',
  ],
})

// `labels.…`: how an action stands.
export const actionStates = texts({
  noDeadline: ['sans date', 'no date'],

  'actionStatus.open': ['Ouverte', 'Open'],
  'actionStatus.closed': ['Soldée', 'Closed'],

  'urgency.late': ['En retard', 'Late'],
  'urgency.due-this-week': ['Sous 7 jours', 'Due within 7 days'],
  'urgency.open': ['Ouverte', 'Open'],
  'urgency.closed': ['Soldée', 'Closed'],
})

// `store.…`: why it was closed or postponed.
export const changeReasons = texts({
  'reason.closedByCoordinator': ['soldée par l’OPC', 'closed by the coordinator'],
  'reason.saidInList': ['selon {{name}}', 'according to {{name}}'],
  'reason.goneFromList': ['ne figure plus dans la liste', 'no longer in the list'],
  'reason.postponedByCoordinator': ['reportée par l’OPC', 'postponed by the coordinator'],
  'reason.carriedInMeeting': ['repris en séance', 'carried over in the meeting'],
  'reason.writtenCommitment': ['engagement écrit {{company}}', 'written commitment {{company}}'],
})
