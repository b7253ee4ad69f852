import { texts } from './pair.ts'

// The dossier's first page, and its feed of pieces and worksheets, as `dossier.…`. Each text in French, then in
// English.
export const dossierHomeAndFeed = texts({
  'feed.aria': ['Le dossier', 'The dossier'],
  'feed.today': ['Aujourd’hui', 'Today'],
  'feed.upcoming': ['À venir — {{day}}', 'Upcoming — {{day}}'],
  'feed.yesterday': ['Hier', 'Yesterday'],
  'feed.coordinator': ['{{title}} {{name}}', '{{title}} {{name}}'],
  'feed.client': ['MOA {{name}}', 'Client {{name}}'],
  'feed.sheetToComplete': ['Fiche à compléter', 'Site sheet to complete'],
  'feed.demoLine': ['{{phase}} · {{progress}} % · {{title}} {{opc}}', '{{phase}} · {{progress}} % · {{title}} {{opc}}'],
  'feed.openFolderTitle': ['Ouvrir le dossier du chantier — {{dir}}', 'Open the site folder — {{dir}}'],
  'feed.folder': ['Dossier', 'Folder'],
  'feed.sheetTitle': [
    'La fiche du chantier — en-tête du compte-rendu, liste de diffusion',
    'The site sheet — report header, distribution list',
  ],
  'feed.sheet': ['Fiche', 'Sheet'],
  'feed.search': ['Rechercher dans le dossier', 'Search the dossier'],
  'feed.title': ['Fil du chantier', 'Site feed'],
  'feed.pieceCount_one': ['{{count}} pièce', '{{count}} document'],
  'feed.pieceCount_other': ['{{count}} pièces', '{{count}} documents'],
  'feed.beingRead_one': ['{{count}} en lecture', '{{count}} being read'],
  'feed.beingRead_other': ['{{count}} en lecture', '{{count}} being read'],
  'feed.filterByKind': ['Filtrer par type', 'Filter by kind'],
  'feed.all': ['Tout', 'All'],
  'feed.empty': ['Ce dossier ne contient encore aucune pièce.', 'This dossier holds no document yet.'],
  'feed.emptyFilter': ['Aucune pièce ne correspond à ce filtre.', 'No document matches this filter.'],
  'feed.drop': [
    'Déposez des pièces sur la fenêtre — plans, planning, marchés, PV, photos.',
    'Drop documents on the window — drawings, schedule, contracts, test records, photos.',
  ],
  'feed.dropHintReal': [
    'Ou rangez-les dans le dossier du chantier : il est surveillé, elles apparaissent ici.',
    'Or file them in the site folder: it is watched, they show up here.',
  ],
  'feed.dropHintDemo': [
    'Ou dans le dossier local surveillé : elles apparaissent ici.',
    'Or in the watched local folder: they show up here.',
  ],
  'feed.worksheets': ['Feuilles de travail', 'Worksheets'],
  'feed.worksheetsEmpty': [
    'Chaque question posée au dossier laisse une feuille ici.',
    'Every question asked of the dossier leaves a worksheet here.',
  ],
  'feed.citedCount_one': ['{{count}} pièce citée', '{{count}} document cited'],
  'feed.citedCount_other': ['{{count}} pièces citées', '{{count}} documents cited'],
  'feed.toValidate': ['{{pending}}/{{total}} à valider', '{{pending}}/{{total}} to validate'],
  'feed.archived': ['classée', 'filed'],
  'feed.reviewing': ['relecture…', 'reviewing…'],

  'home.indexing': [
    'Lecture du dossier — {{rank}} sur {{total}} pièces',
    'Reading the dossier — {{rank}} of {{total}} documents',
  ],
  'home.emptyIntro': [
    'Le dossier est vide pour l’instant. Rangez-y vos pièces — comptes-rendus, emails glissés depuis Outlook, plans, planning, marchés, photos, le classeur du registre : il est surveillé, chaque fichier apparaît dans le fil et est lu.',
    'The dossier is empty for now. File your documents in it — reports, emails dragged from Outlook, drawings, schedule, contracts, photos, the register workbook: it is watched, every file shows up in the feed and is read.',
  ],
  'home.intro_one': [
    'Le dossier {{code}} tient {{count}} pièce — comptes-rendus, emails, plans, planning, marchés, photos et notes du terrain. Quillbeam les lit toutes et répond avec ses sources. Le registre suit vos classeurs ; tout le reste n’y entre que sur votre validation.',
    'Dossier {{code}} holds {{count}} document — reports, emails, drawings, schedule, contracts, photos and field notes. Quillbeam reads them all and answers with its sources. The register follows your workbooks; anything else only enters it on your validation.',
  ],
  'home.intro_other': [
    'Le dossier {{code}} tient {{count}} pièces — comptes-rendus, emails, plans, planning, marchés, photos et notes du terrain. Quillbeam les lit toutes et répond avec ses sources. Le registre suit vos classeurs ; tout le reste n’y entre que sur votre validation.',
    'Dossier {{code}} holds {{count}} documents — reports, emails, drawings, schedule, contracts, photos and field notes. Quillbeam reads them all and answers with its sources. The register follows your workbooks; anything else only enters it on your validation.',
  ],
  'home.postponedTitle': ['Actions ouvertes reportées au moins deux fois', 'Open actions postponed at least twice'],
  'home.emailsToSort': ['Emails à trier', 'Emails to sort'],
  'home.openFolder': ['Dossier ouvert : {{path}}', 'Folder open: {{path}}'],
  'home.pieces.title': ['Les pièces du chantier', 'The site’s documents'],
  'home.pieces.detail': [
    'Comptes-rendus, plans, plannings, marchés, PV, photos, scans, emails glissés depuis Outlook (.msg, .eml) — rangés dans le dossier, ils sont lus.',
    'Reports, drawings, schedules, contracts, test records, photos, scans, emails dragged from Outlook (.msg, .eml) — filed in the folder, they are read.',
  ],
  'home.pieces.action': ['Afficher le dossier', 'Show the folder'],
  'home.workbook.title': ['Le classeur du registre', 'The register workbook'],
  'home.workbook.detail': [
    'Un fichier .xlsx dans le dossier importe vos actions ouvertes, leurs responsables et leurs échéances.',
    'An .xlsx file in the folder imports your open actions, their owners and their deadlines.',
  ],
  'home.sheet.title': ['La fiche du chantier', 'The site sheet'],
  'home.sheet.detail': [
    'Nom, code, commune, MOA et MOE, leurs adresses, le rythme des réunions — l’en-tête et les destinataires du compte-rendu.',
    'Name, code, municipality, client and designer, their addresses, the meeting rhythm — the report’s header and recipients.',
  ],
  'home.sheet.action': ['Compléter la fiche', 'Complete the sheet'],
  'home.registerEmpty': [
    'Aucune action inscrite au registre. Les engagements extraits de vos documents sont proposés à votre validation avant leur inscription.',
    'No action recorded in the register. Commitments extracted from your documents are proposed for your validation before they are recorded.',
  ],

  'view.noPiece': ['Aucune pièce disponible', 'No document available'],
  'view.pieceAvailable_one': ['{{count}} pièce disponible', '{{count}} document available'],
  'view.pieceAvailable_other': ['{{count}} pièces disponibles', '{{count}} documents available'],
  'view.unread_one': ['{{count}} non lue', '{{count}} not read'],
  'view.unread_other': ['{{count}} non lues', '{{count}} not read'],
  'view.addFirstPieces': ['Ajoutez les premières pièces du chantier.', 'Add the site’s first documents.'],
  'view.onTheDesk': ['Le dossier {{code}} est sur le bureau.', 'Dossier {{code}} is on the desk.'],
  'view.heldRealLabel': [
    'Réunion n°{{n}} — compte-rendu diffusé aujourd’hui',
    'Meeting no. {{n}} — report issued today',
  ],
  'view.heldRealTitle': [
    'Réunion de chantier n°{{n}} — le compte-rendu est diffusé.',
    'Site meeting no. {{n}} — the report is issued.',
  ],
  'view.heldDemoLabel': [
    'Réunion n°{{n}} tenue ce matin — CR diffusé',
    'Meeting no. {{n}} held this morning — report issued',
  ],
  'view.heldDemoTitle': [
    'Réunion de chantier n°{{n}} tenue ce matin — le compte-rendu est diffusé.',
    'Site meeting no. {{n}} held this morning — the report is issued.',
  ],
  'view.lastReportLabel': ['Dernier compte-rendu n°{{n}}{{date}}', 'Last report no. {{n}}{{date}}'],
  'view.nextMeetingCadence': [
    'Prochaine réunion de chantier n°{{n}} — {{cadence}}.',
    'Next site meeting no. {{n}} — {{cadence}}.',
  ],
  'view.nextMeeting': ['Prochaine réunion de chantier : n°{{n}}.', 'Next site meeting: no. {{n}}.'],
  'view.thisMorningLabel': ['Réunion n°{{n}} ce matin à 9h00', 'Meeting no. {{n}} this morning at 9:00'],
  'view.thisMorningTitle': [
    'Réunion de chantier n°{{n}} ce matin à 9h00.',
    'Site meeting no. {{n}} this morning at 9:00.',
  ],
  'view.pieceRead': ['{{ref}} lue', '{{ref}} read'],
})

// `labels.…`: the phases of a site.
export const sitePhases = texts({
  'sitePhase.earthworks': ['Terrassement', 'Earthworks'],
  'sitePhase.structural-work': ['Gros œuvre', 'Structural work'],
  'sitePhase.weathertight': ['Clos couvert', 'Weathertight envelope'],
  'sitePhase.secondary-trades': ['Corps d’état secondaires', 'Secondary trades'],
  'sitePhase.finishing': ['Finitions', 'Finishing'],
  'sitePhase.acceptance': ['Réception', 'Handover'],
})
