// The first versions named everything in French. These tables are history: they stay as they are when a record changes.

/** Translates one stored value; `key` is the French name of the member under which it stands. */
export function migrateFromFrench(value: unknown, key?: string): unknown {
  // The items of a list are judged by the name under which the list stands, however deep lists are
  // nested. Under `statut`, the list `["ouverte", ["soldee"], "autre"]` becomes `["open",
  // ["closed"], "autre"]`. This case has to come before the one for objects: an array is an object
  // to `typeof` too, and would come back as an object with the members 0, 1, 2.
  if (Array.isArray(value)) return value.map((item) => migrateFromFrench(item, key))
  // A text is translated only if its member's name is in ENUM_KEYS and the whole text is in
  // VALUES; otherwise it stays as it is. So `brouillon` under `etat` becomes `draft`, but under
  // `texte` it is something the user wrote and is kept. A text with no name above it, at the top
  // of the value, is kept as well. The lookup is exact: another case, an accent or a space more
  // means no match. Being a Map, the table does not answer to inherited names such as `toString`.
  if (typeof value === 'string') return (key !== undefined && ENUM_KEYS.has(key) && VALUES.get(value)) || value
  // Numbers, booleans and null have nothing to translate. Null needs its own test, since `typeof
  // null` is "object" and Object.entries would throw on it.
  if (typeof value !== 'object' || value === null) return value
  // Each name is looked up once, in a single pass: `crs` becomes `reports` while the old `reports`
  // becomes `postponements`. A second run over the result would turn the new `reports` into
  // `postponements` too, so a value must be translated only once. The members below get the old
  // name, not the new one, to judge their texts by. If two names share a translation, the later
  // value wins in the earlier place: `{"ouverte":1,"x":true,"ouvertes":2}` gives
  // `{"open":2,"x":true}`. Object.fromEntries keeps `__proto__` as a plain member, where an
  // assignment would set the prototype.
  return Object.fromEntries(
    Object.entries(value).map(([name, member]) => [KEYS.get(name) ?? name, migrateFromFrench(member, name)]),
  )
}

/** Under these names a text is one of a closed set. Any other is the user's own, and stays. */
const ENUM_KEYS = new Set(
  wordsOf(`
  status statut phase kind type workflow urgency role accessRole severity priority activity disposition source mode etat
  state nature origin origine canal channel view vue filter filtre tab onglet botStatus`),
)

/** Mind the false friend: a French "report" is a postponement, and a report is a "cr". */
const KEYS = tableOf(`
  absents:absent actif:active actionsFigees:frozenActions actionsOuvertes:openActions ajouter:add aLire:toRead
  animer:animate annuler:cancel arbitrage:arbitration arreter:stop arreterSurveillance:stopWatching attentes:waits
  auteur:author autoriserMicro:requestMicrophone blocs:blocks boite:inbox boiteReception:inbox bordereau:slip
  brouillon:draft brouillonCr:reportDraft brut:raw cabinet:firm cabinetNom:firmName catalogue:catalog chantier:site
  chantier_id:site_id chantierId:siteId chantiers:sites chargerEtat:loadState chargerReglages:loadSettings chemin:path
  cheminFichier:filePath chemins:paths chiffrer:encrypt choisirAudio:pickAudio choisirDossier:pickFolder cible:target
  citesRemplacees:replacedCites classe:archived classee:archived classer:archive cle:key cleChiffree:encryptedKey
  cleDefinie:keySet closedInCr:closedInReport colonnes:columns comparer:compare completer:complete
  composerMail:composeMail compte:account compteMicrosoft:microsoftAccount confiance:confidence
  connecterMicrosoft:connectMicrosoft connecterModele:connectModel consigner:logEntry convoque:summoned corps:body
  couper:cut courant:current courrier:mail couverts:covered cr:report creeLe:createdAt creer:create
  crFige:frozenReport crId:reportId crs:reports debut:start debutPartie:partStart dechiffrer:decrypt
  deconnecterMicrosoft:disconnectMicrosoft demande:request demander:ask demarrer:start depuis:since
  dernierAppel:lastCall dernierCr:lastReport derniereIndexation:lastIndexing derniereTournee:lastRound
  dernierRecu:lastReceived destinataires:recipients diffuse:issued dossierId:folderId dossierLocal:localFolder
  dossierNom:folderName dossiersCourrier:mailFolders dueSemaine:dueThisWeek duree:duration dureeMs:durationMs
  dureePartieMs:partDurationMs dureeSecondes:durationSeconds echeance:deadline echec:failure enCours:inProgress
  engagement:commitment engagements:commitments engagementsTraites:commitmentsProcessed enregistrement:recording
  enregistrerAudio:saveAudio enregistreur:recorder enRetard:late entreprise:company envoi:sending enVol:inFlight
  envoyerMail:sendMail erreur:error erreurs:errors etape:step etapes:steps etat:state etatMiseAJour:updateState
  excuses:excused expediteurs:senders exporterRegistre:exportRegister extraireCr:extractReport
  extraireEngagements:extractCommitments extrait:excerpt extraits:excerpts extraitsVerbatim:verbatimExcerpts fait:done
  fermer:close feuille:worksheet feuilleId:worksheetId feuilles:worksheets feuillesCount:worksheetCount fiche:sheet
  fichier:file fichiers:files fin:end finPartie:partEnd flux:stream icone:icon identite:identity
  imprimerCr:printReport incoherences:inconsistencies indexation:indexing indexerChantier:indexSite indexeur:indexer
  installerMiseAJour:installUpdate intervenantId:stakeholderId intervenants:stakeholders jour:day
  lancerPartie:startPart langue:language lien:link lierCourrier:linkMail ligne:row lignes:rows lire:read
  lireFichiers:readFiles lirePiece:readPiece lisible:readable lister:list listerChantiers:listSites
  localisation:location lot:trade lotCode:tradeCode lots:trades lues:readPieces maintenant:now maitreOeuvre:designer
  maitreOuvrage:client marche:contract marqueBlanche:whiteLabel maxFichier:maxFile medianeMs:medianMs membre:member
  minuterie:timer moaEmail:clientEmail modele:model modeleAudio:audioModel modeleConfigure:modelConfigured
  modeles:models moeEmail:designerEmail morceaux:chunks motif:reason natif:native nom:name nomBase:baseName
  nouveaux:newCount nouvelleEcheance:newDeadline nouvelles:newActions objet:subject occupe:busy onAccueil:onHome
  onDemander:onAsk onDiffuse:onIssued onFerme:onClosed onFermer:onClose onFeuille:onWorksheet onFiche:onSheet
  onFichier:onFile onFiltre:onFilter onIndexationTerminee:onIndexingDone onIndexe:onIndexed onLien:onLink
  onMiseAJour:onUpdate onPartie:onPart onReglages:onSettings onReleve:onFetch onRelire:onReview onSurveille:onWatched
  onVue:onView opcNom:coordinatorName opcName:coordinatorName openedInCr:openedInReport origine:origin ou:where
  oui:yes outil:tool outils:tools ouverte:open ouvertes:open ouvrir:open ouvrirChantier:openSite
  ouvrirFichier:openFile partiel:partial parties:parts pdfErreur:pdfError phrase:sentence piecesJointes:attachments
  pilote:pilot planifier:schedule planning:schedule pointsBloquants:blockers preparer:prepare prerequis:prerequisites
  presents:present pret:ready principal:main priorite:priority prochaine:next profondeur:depth proposition:proposal
  propositions:proposals protegees:protected raison:reason rang:rank reception:acceptance redaction:rewrite
  redactions:rewrites redigerAvecModele:rewriteWithModel registre:register registreOuvert:openRegister
  reglages:settings reinitialiser:reset relance:reminder relancees:reminded relances:reminders releveLe:fetchedAt
  releverCourrier:fetchMail renommerChantier:renameSite repondues:answered reponseEnTete:leadAnswer
  reportees:postponed reporter:postpone reports:postponements requis:required reserves:defects resultat:result
  retour:back reunion:meeting reveler:reveal sauvegardes:saves sauverEtat:saveState sauverReglages:saveSettings
  secondes:seconds setVue:setView soldee:closed soldees:closed solder:close souffrance:outstanding sousTitre:subtitle
  statut:status suivreCourrier:trackMail sujet:subject supprimerChantier:deleteSite supprimerEtat:deleteState
  surveillerChantier:watchSite surveillerDossier:watchFolder synthese:summary tache:task taille:size
  telemetrie:telemetry terrain:field terrassement:earthworks testerModele:testModel texte:text texteColle:pastedText
  titre:title traitementLocal:localOnly traites:processed transcrire:transcribe verifierMiseAJour:checkForUpdate
  vider:clear visite:visit vue:view report:postponement`)

/**
 * One table serves all the names in ENUM_KEYS, so a word has the same translation under `statut`
 * as under `filtre`. Entries match whole texts and are never put together from parts:
 * `action-soldee` needs its own entry beside `soldee`. Several words may share a translation, as
 * `soldee` and `soldees` both become `closed`, so the way back cannot be told from the result. A
 * word that is not listed here passes through unchanged and raises no error.
 */
const VALUES = tableOf(`
  a-jour:up-to-date a-trier:to-sort accueil:home action-ouverte:action-opened action-reportee:action-postponed
  action-soldee:action-closed arbitrage:arbitration aucun:none auteur:author boite:inbox boiteReception:inbox
  bordereau:slip brouillon:draft chantier:site classer:archive cle:key cleChiffree:encryptedKey cleDefinie:keySet
  clos-couvert:weathertight comparer:compare confirme:confirmed conservee:kept convoque:summoned
  corps-detat-secondaires:secondary-trades cr:report cr-diffuse:report-issued cr-genere:report-generated creer:create
  crs:reports demander:ask depot:drop diffuse:issued disponible:available dossier-local:local-folder
  dossierId:folderId dossierNom:folderName dossiers:folders due-semaine:due-this-week echec:failed
  email-engagements:email-commitments en-cours:in-progress en-retard:late engagements:commitments entreprise:company
  envoi:sending envoyee:sent erreur:error etat:state excuse:excused feuille:worksheet fiche:sheet fichier:file
  finitions:finishing gros-oeuvre:structural-work ignoree:ignored inconnu:unknown incoherences:inconsistencies
  indexation:indexing integre:integrated intervenants:stakeholders invite:invited joignable:reachable lecture:reading
  levee:cleared lignes:rows lire:read liste:list lister:list lotCode:tradeCode maitreOeuvre:designer
  maitreOuvrage:client manuel:manual marche:contract membre:member messagerie:mail-client moaEmail:clientEmail
  modele:model moeEmail:designerEmail non-teste:untested nouvelle-action:new-action ocr-bordereau:ocr-slip
  openedInCr:openedInReport ouverte:open ouvertes:open partiel:partial pilote:pilot planifiee:scheduled
  planning:schedule preparer:prepare projets:projects proposee:proposed propositions:proposals reception:acceptance
  reel:real registre:register reglages:settings relance:reminder relances:reminders releve:fetch relue:reviewed
  report-deadline:postpone-deadline reporter:postpone reunion:meeting reunion-chantier:site-meeting
  reunion-teams:teams-meeting solde-action:close-action soldee:closed soldees:closed solder:close
  souffrance:outstanding sousTitre:subtitle statut:status tableau:table teams-cr:teams-report telechargee:downloaded
  terrain:field terrassement:earthworks texte:text titre:title toutes:all validee:validated vide:empty visite:visit
  vue:view`)

/**
 * KEYS and VALUES call this while the module loads, above this line. That works because function
 * declarations are hoisted; as a `const` it would not be initialised yet. The same holds for
 * `wordsOf`.
 */
function tableOf(pairs: string): Map<string, string> {
  // `lots:trades` becomes the pair `lots`, `trades`. The cast checks nothing: a word without a
  // colon would get undefined as its translation, and the lookups would then fall back to the old
  // word. If a French word is listed twice, the later pair wins.
  return new Map(wordsOf(pairs).map((pair) => pair.split(':') as [french: string, english: string]))
}

function wordsOf(text: string): string[] {
  // Any run of spaces and line breaks separates two words, so the tables can be wrapped anew
  // without changing their meaning, but no entry may contain a space. The trim is needed because
  // the tables begin with a line break, which would otherwise yield an empty first word.
  return text.trim().split(/\s+/)
}
