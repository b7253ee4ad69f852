// The phrasing of worksheets, in both languages. Days arrive already worded. Many entries are pieces of a line that the
// builders join with references and citations, so a leading or trailing space belongs to the text.

import type { ActionView, ReportAttendee } from '../siteRecords.ts'
import { aside, plural, pluriel, timesWord } from './grammar.ts'

/**
 * The two fields that word a deadline. A whole action can be passed as it is, and so can a small
 * literal that holds just these.
 */
type DueAction = Pick<ActionView, 'urgency' | 'daysRemaining'>

/**
 * Where a commitment was found. The phrases below test for 'email' and word anything else as a
 * visit, so a third source would need its own branch in each of them, in both languages.
 */
export type CommitmentSource = 'email' | 'visit'

/** What an action's summary says of its state. The date is null for an undated action. */
type SummaryState =
  | { closed: true; reportNumber: number | undefined }
  | { closed: false; date: string | null; status: string }

/**
 * The French object also sets the shape that the English one must follow. In wording.ts its groups
 * are spread over those of the model instructions: `commitments` and `register` are merged key by
 * key, with the entries here winning over a key of the same name, while any other group is taken
 * whole. A new top-level group must not be called `pieces`, `reminder` or `report`, which are set
 * after the spread and would replace it.
 */
export const SHEET_FR = {
  worksheet: {
    answer: 'Réponse',
    pieceHistory: 'Historique des pièces',
  },
  /** The register's lines. Their fragments are joined too. */
  register: {
    noDeadline: 'sans date',
    // The order of the tests matters. A closed action says so whatever its date was, and the null
    // test has to come before the arithmetic, since negating null gives 0 and would word an
    // undated action as 0 days late. With 5 days left the last line gives "dans 5 j".
    dueStatus({ urgency, daysRemaining }: DueAction): string {
      if (urgency === 'closed') return 'soldée'
      if (daysRemaining === null) return 'sans date'
      // Days run below zero once the deadline has passed, so the sign is turned: -3 gives "en
      // retard de 3 j". Lateness is read from `urgency` and not from the sign, so the two fields
      // have to agree.
      if (urgency === 'late') return `en retard de ${-daysRemaining} j`
      if (daysRemaining === 0) return 'aujourd’hui'
      return daysRemaining === 1 ? 'demain' : `dans ${daysRemaining} j`
    },
    // A null date takes its label and comma away with it: for trade GO, " (GO) · sans date"
    // against " (GO) · échéance 10/07/2026, en retard de 3 j". An undated action must come as
    // null, because an empty string would leave the label standing with nothing after it.
    rowTail: (trade: string, date: string | null, status: string) =>
      ` (${trade}) · ${date === null ? '' : `échéance ${date}, `}${status}`,
    // Zero is not held back here and would read "×0", so the caller decides whether the fragment
    // is wanted.
    postponedTimes: (times: number) => ` · reportée ×${times}`,
    // The full stop in front closes the text that this is joined to, which therefore must not
    // bring its own.
    folderSays: (sentence: string) => `. Dossier : « ${sentence} »`,
    inRegisterLead: ' · au registre ',
    // Same choice as in `rowTail`, but attached directly to a reference, hence the colon. French
    // sets a space before it and English does not, which is why the punctuation lives in the
    // wording and not in the builder.
    dueAfterRef: (date: string | null, status: string) => ` : ${date === null ? '' : `échéance ${date}, `}${status}`,
    ownerSays: (owner: string, description: string) => `${owner} : ${description}`,
    noneWithin7Days: 'Aucune échéance sous 7 jours.',
  },
  commitments: {
    empty: {
      noPieces: 'Aucune pièce au dossier.',
      noneCarry: 'Aucune pièce du dossier ne porte d’engagement à relever.',
      noResult: 'Aucun résultat d’extraction des engagements n’est disponible pour les pièces du dossier.',
      nonePending: 'Aucun engagement extrait en attente d’inscription au registre.',
    },
    partialResult: 'Certaines pièces n’ont pas de résultat d’extraction des engagements.',
    caveat: {
      noResult:
        'Aucun résultat d’extraction des engagements n’est disponible : la comparaison ne porte que sur ce que les textes disent directement.',
      partial:
        'Certaines pièces n’ont pas de résultat d’extraction des engagements : la comparaison ne les couvre pas.',
    },
    // Without a leading space, unlike the fragments meant for the middle of a line: this text can
    // stand by itself as a reason.
    postponeReason: (source: 'email' | 'visit', author: string) =>
      `${source === 'email' ? 'engagement écrit' : 'engagement relevé en visite'} — ${author}`,
  },
  // Many other entries write their quotation marks in their own text and do not call this, so a
  // change of marks has to be made in those as well.
  quote: (passage: string) => `« ${passage} »`,

  /** The marks that a model's answer gets. */
  worksheetRepair: {
    proposedByQuillbeam: 'proposé par Quillbeam',
    unverifiedSource: ' [Source non vérifiée — à relire]',
    contradictedSource: ' [La source dit autre chose — à relire]',
  },

  sheet: {
    offTopicLeftOut: 'Des emails jugés sans rapport avec ce chantier ont été laissés de côté.',
    delta: {
      // The number goes in unchecked, so a base report must exist. `stateTitle` is the heading
      // that needs none.
      title: (reportNumber: number) => `Ce qui a changé depuis le CR n°${reportNumber}`,
      stateTitle: 'État du dossier',
      subtitle: (from: string, to: string) => `Réunion de chantier du ${from} → ${to}`,
      newPiecesSince: (reportNumber: number, date: string) =>
        `Nouvelles pièces depuis le CR n°${reportNumber} (${date})`,
      inventory: 'Inventaire des pièces',
      inventoryNote: 'Pour chaque pièce, un extrait du début du texte disponible.',
      noNewPieces: 'Aucune pièce nouvelle au dossier.',
      commitmentsToRecord: 'Engagements écrits à acter au registre',
      registerMoved: 'Registre — ce qui a bougé',
      registerState: 'Registre — état actuel',
      noReference:
        'Aucun compte-rendu de réunion de chantier diffusé ne sert encore de référence : les changements depuis un précédent compte-rendu ne peuvent pas être établis.',
      noMoves: 'Aucun mouvement au registre depuis le dernier compte-rendu.',
      move: {
        closed: 'soldée',
        opened: 'ouverte',
        // An action can be postponed and lose its date, so null is accepted here. The two entries
        // below take a plain string: to bring a deadline forward or to set one, there has to be a
        // day.
        postponedTo: (date: string | null): string => (date === null ? 'reportée sans date' : `reportée au ${date}`),
        broughtForwardTo: (date: string) => `avancée au ${date}`,
        dated: (date: string) => `échéance fixée au ${date}`,
      },
      // The noun and the participle both agree, hence two calls for one count: 2 gives "2
      // échéances dépassées". `sinceBase` changes just the scope that is announced, so the count
      // passed in must already cover that same scope.
      overdueHeading: (count: number, sinceBase: boolean) =>
        `${count} échéance${pluriel(count)} dépassée${pluriel(count)} ${sinceBase ? 'depuis le dernier CR' : 'au registre'} :`,
      decisionsWithoutAction: 'Décisions sans action au registre',
      thisWeek: 'À suivre cette semaine',
    },

    outstanding: {
      title: 'Points en souffrance',
      // This tells the reader by what rule actions are chosen, but nothing here applies the rule.
      // If the selection changes, both languages have to be reworded with it.
      subtitle: (date: string) =>
        `Registre au ${date} — ouvertes reportées ou sous 7 jours ; sans date à partir du deuxième report`,
      heading: (count: number) => `${count} point${pluriel(count)} en souffrance`,
      nothing: 'Rien ne traîne au registre.',
      columns: ['Réf.', 'Action', 'Responsable', 'Échéance', 'Reports', 'Ce que dit le dossier'],
      contractualPenalties: ' · pénalités contractuelles',
      chains: 'Chaînes de report',
      // `aside` leaves out a missing reason and supplies the leading space and the brackets, so
      // the date is joined to it directly. A report number of 0 counts as none: the `&&` then
      // passes 0 on in place of "CR n°0".
      chainStep: (date: string, reportNumber: number, reason?: string) =>
        date + aside([reportNumber && `CR n°${reportNumber}`, reason]),
    },

    reminders: {
      title: 'Relances de la semaine',
      heading: (count: number) => `${count} relance${pluriel(count)} à envoyer`,
      none: 'Aucune relance nécessaire cette semaine.',
      columns: ['Entreprise', 'Contact', 'Actions', 'Ton'],
      tone: {
        firm: 'ferme — pénalités rappelées',
        firmWithoutPenalties: 'ferme — reports rappelés',
        courteous: 'courtois — confirmation demandée',
      },
      draftsNote: 'Les brouillons sont ci-dessous, à relire avant envoi. Rien ne part sans votre validation.',
      noReminderCommitted: 'Pas de relance — engagement écrit reçu',
      noReminderListed: 'Pas de relance — soldé selon une liste, ou retiré',
      ownDeadlines: 'Vos propres échéances',
      nobodysDeadlines: 'À personne en particulier — aucune relance ne part',
    },

    prepare: {
      // Without a number, or with 0, the title speaks of the next meeting. With 12 it ends in
      // "réunion de chantier n°12".
      title: (meetingNumber?: number) =>
        `Ordre du jour — ${meetingNumber ? `réunion de chantier n°${meetingNumber}` : 'prochaine réunion de chantier'}`,
      usualTime: (time: string) => `Date à confirmer · d’ordinaire à ${time}`,
      // Time and place are dropped with their separators when they are empty strings: "mardi 14
      // juillet", "" and "mairie" give "mardi 14 juillet · mairie". An unknown one has to be
      // passed as "", since undefined would be printed as a word.
      subtitle: (day: string, time: string, place: string) => `${day}${time && ` à ${time}`}${place && ` · ${place}`}`,
      late: '1. Points en retard',
      noLate: 'Aucune action en retard.',
      week: '2. Échéances de la semaine',
      // The section numbers of the agenda are part of its headings, from 1 to 7. Adding, dropping
      // or moving a section means renumbering the others in both languages. Called without a
      // report, this one stops after "reçus".
      commitments: (sinceReportNumber?: number) =>
        `3. Engagements écrits reçus${sinceReportNumber ? ` depuis le CR n°${sinceReportNumber}` : ''}`,
      decisions: '4. Décisions à confirmer',
      decisionsEmpty: {
        found: 'Aucune décision en attente.',
        unread: 'Les décisions du dernier compte-rendu ne sont triées qu’avec un modèle.',
        partial: 'Les décisions du dernier compte-rendu n’ont pas pu être triées.',
      },
      meetingLine: (title: string, date: string, time: string) => `${title} — ${date} à ${time}`,
      expected: (sentence: string) => ` · attendu : « ${sentence} »`,
      defects: '5. Réserves ouvertes',
      // The full stop stands outside the optional part, so the sentence ends properly with or
      // without a report: "Aucune réserve ouverte." or "Aucune réserve ouverte au CR n°6."
      noDefects: (report?: number) => `Aucune réserve ouverte${report ? ` au CR n°${report}` : ''}.`,
      defectsElsewhere: 'Pour les réserves, voir le registre et les comptes-rendus du dossier.',
      contractSays: (sentence: string) => ` · marché : « ${sentence} »`,
      followUps: '6. Suites à donner',
      attendance: '7. Présences',
      // Any status but 'absent' is worded as an excused absence, so the caller must leave out
      // those who attended. The company goes through `aside`, which brings its own space and
      // brackets.
      absenceLine: (name: string, company: string, status: ReportAttendee['status'], meetingNumber: number) =>
        `${name}${aside([company])} — absence ${status === 'absent' ? 'non excusée' : 'excusée'} à la réunion n°${meetingNumber}`,
      responsibleFor: ' · responsable de ',
      summonsToConfirm: ' — convocation à confirmer',
    },

    compare: {
      // Takes two labels already worded, where `registerHeading` takes bare numbers and writes "CR
      // n°" itself.
      title: (a: string, b: string) => `Comparaison ${a} → ${b}`,
      titleNoPair: 'Comparer deux comptes-rendus',
      section: 'Comparaison',
      needTwo: 'Il faut deux comptes-rendus diffusés pour comparer.',
      // Each number is followed by its own date. Swapping the two dates, or the two numbers, would
      // still compile and would describe the wrong report.
      registerHeading: (a: number, dateA: string, b: number, dateB: string) =>
        `Registre — CR n°${a} (${dateA}) → CR n°${b} (${dateB})`,
      reportColumn: (reportNumber: number) => `CR n°${reportNumber}`,
      rows: {
        openedAtMeeting: 'Ouvertes en séance',
        closed: 'Soldées',
        postponed: 'Reportées',
        openAtDate: 'Ouvertes à la date du CR',
        recipients: 'Destinataires',
      },
      unchanged: 'Ce qui n’a pas bougé',
      nothingSpans: 'Rien ne traverse les deux comptes-rendus.',
      summaries: 'Synthèses',
      decisions: 'Décisions',
      noDecisionsSummaryOnly: ' — aucune décision consignée (synthèse seule)',
      noDecisions: ' — aucune décision consignée',
      defectsAtLast: 'Réserves au dernier CR',
      noDefects: 'Aucune réserve consignée.',
      // Location and trade go into one call of `aside` so that they share a pair of brackets:
      // "Ouverte — Fissure (2e étage, GO)". Two calls would open two pairs.
      defectLine: (cleared: boolean, description: string, location: string, tradeCode: string) =>
        `${cleared ? 'Levée' : 'Ouverte'} — ${description}${aside([location, tradeCode])}`,
    },

    gaps: {
      // Both dates must be worded beforehand, as there is no branch for an undated action. For an
      // email the result is " — registre : 10/07/2026 · engagement écrit : 17/07/2026".
      dateMismatch: (registerDate: string, source: CommitmentSource, committedDate: string) =>
        ` — registre : ${registerDate} · ${source === 'email' ? 'engagement écrit' : 'annoncé en visite'} : ${committedDate}`,
      scheduleSays: (sentence: string) => ` · le planning dit « ${sentence} »`,
      scheduleToUpdate: ' — planning à mettre à jour : ',
      // "Par écrit" is fixed in the text, so this suits commitments that came in writing.
      // `doneGap` further down takes the source and can word a visit too.
      declaredDone: (status: string) => ` — déclarée réalisée par écrit, encore ouverte au registre (${status})`,
      evidenceOnFile: (ref: string, date: string) => ` · la pièce est au dossier : ${ref} du ${date}`,
    },

    inconsistencies: {
      title: 'Incohérences entre le dossier et le registre',
      // One count governs both the noun and the participle: "1 pièce lue", "2 pièces lues".
      subtitle: (piecesRead: number, date: string) =>
        `${piecesRead} pièce${pluriel(piecesRead)} lue${pluriel(piecesRead)} · registre au ${date}`,
      heading: (count: number) => `${count} écart${pluriel(count)} relevé${pluriel(count)}`,
      empty: {
        found: 'Aucun écart détecté entre le dossier et le registre.',
        unread:
          'Aucun écart entre les engagements déjà relevés, les présences et le registre. Les pièces elles-mêmes ne sont lues qu’avec un modèle : sans lui, ce qu’une pièce dit d’une action, les clauses de pénalité et les décisions sans action ne sont pas cherchés.',
        partial: 'Aucun écart détecté, mais la lecture des pièces n’a pas abouti pour une partie de la comparaison.',
      },
      // All four arguments are strings, so the compiler won't notice two of them swapped: the
      // action's description and status come first, then the document's reference and its
      // sentence.
      pieceSays: (description: string, status: string, pieceRef: string, sentence: string) =>
        ` — ${description} (${status}) · ${pieceRef} : « ${sentence} »`,
      // Needs a real date, unlike the register fragments, which accept null. An undated action has
      // to be sorted out before this is called.
      penaltyRisk: (times: number, date: string, status: string, clause: string) =>
        ` — reportée ×${times}, échéance ${date} (${status}) · marché : « ${clause} »`,
      reportAlreadySays: ' · le CR le dit déjà',
      decisionWithoutAction: (description: string) => ` — décision sans action au registre : ${description}`,
      // Ends on "responsable de " with its space: the caller must append the action's reference,
      // or the line is left hanging.
      absentOwner: (name: string, company: string, meetingNumber: number) =>
        `${name}${aside([company])} absent à la réunion n°${meetingNumber}, responsable de `,
      dueSuffix: (date: string) => ` — échéance ${date}`,
      // An empty `closedRef` vanishes together with its space, giving " soldée — " and then the
      // document. A filled one must come without a leading space, which is added here.
      closedConfirmed: (closedRef: string, pieceRef: string, sentence: string) =>
        ` soldée${closedRef && ` ${closedRef}`} — ${pieceRef} confirme : « ${sentence} »`,
      verified: 'Concordances vérifiées',
    },

    answer: {
      inRegister: 'Au registre',
      gapsToTreat: 'Écarts à traiter',
      nothingOn: (question: string) =>
        `Le dossier ne contient rien sur « ${question} ». Reformulez, ou déposez la pièce qui en parle.`,
      noPieceMentions: (ref: string) => `Aucune pièce ne mentionne ${ref}.`,
      inRegisterLead: 'Au registre, ',
      lastPieceLead: 'Dernière pièce : ',
      // Same three values as `historyLine`, but the dash falls before the title here and before
      // the excerpt there, so the two can't be exchanged without doubling or losing a separator.
      pieceLine: (title: string, date: string, excerpt: string) => ` — ${title} (${date}) : « ${excerpt} »`,
      historyLine: (title: string, date: string, excerpt: string) => ` ${title} (${date}) — « ${excerpt} »`,
      // `chain` holds the earlier dates, already joined, and `finalDate` becomes its last link, so
      // it must not be in the chain too: 3, "10/07 → 17/07" and "24/07" give " Reportée 3 fois :
      // 10/07 → 17/07 → 24/07." The count is taken as given and not checked against the chain. One
      // is spelled "une" because "fois" is feminine.
      postponedChain: (times: number, chain: string, finalDate: string) =>
        ` Reportée ${times === 1 ? 'une' : times} fois : ${chain} → ${finalDate}.`,
      // Testing `closed` first tells the compiler which fields the state has. Closed in report 5
      // gives "soldée au CR n°5", and just "soldée" when the report is unknown. An open action
      // without a date shows its status alone, otherwise the date and then the status. An
      // `openedIn` of 0 drops the part about the opening. Full stops after the description and at
      // the end are added here, so neither the description nor the status should carry one.
      actionSummary: (description: string, owner: string, trade: string, openedIn: number, state: SummaryState) =>
        ` — ${description}. Responsable ${owner} (${trade}), ${openedIn ? `ouverte au CR n°${openedIn}, ` : ''}${
          state.closed
            ? `soldée${state.reportNumber ? ` au CR n°${state.reportNumber}` : ''}`
            : state.date === null
              ? state.status
              : `échéance ${state.date} — ${state.status}`
        }.`,
      // Split in two because the committed date belongs between `before` and `after`, where the
      // builder can put it with its citation. `proposal` is kept apart so that it can be left off
      // when nothing is proposed, and it carries the final full stop, which the caller must then
      // supply.
      dateGap: (source: CommitmentSource, registerDate: string) => ({
        before: `L’engagement ${source === 'email' ? 'écrit' : 'relevé en visite'} dit `,
        after: `, le registre ${registerDate}`,
        proposal: ' — report proposé ci-dessous.',
      }),
      // Nothing has to be inserted, so the sentence comes in one piece. It has no full stop, since
      // the proposal may follow it and brings one.
      doneGap: (source: CommitmentSource) => ({
        sentence: `L’engagement ${
          source === 'email' ? 'écrit' : 'relevé en visite'
        } déclare l’action réalisée, le registre la tient ouverte`,
        proposal: ' — solde proposé ci-dessous.',
      }),
    },
  },
}

/**
 * Inferred from the French object, so a key added there fails to compile until English has it. Two
 * things escape that check: a function that ignores some of its parameters, and the length of a
 * `columns` list, which is typed as a plain array of strings and has to be kept equal by hand.
 */
type SheetWording = typeof SHEET_FR

/**
 * The annotation gives the functions below their parameter types, which is why they declare none.
 * It also rejects a key that French doesn't have.
 */
export const SHEET_EN: SheetWording = {
  worksheet: {
    answer: 'Answer',
    pieceHistory: 'Document history',
  },
  register: {
    noDeadline: 'no date',
    // Same order of tests as in French, but the days are written out, so the singular has to be
    // handled.
    dueStatus({ urgency, daysRemaining }) {
      if (urgency === 'closed') return 'closed'
      if (daysRemaining === null) return 'no date'
      // The comparison is with -1 because the count is still negative at this point: -1 gives "1
      // day late" and -3 gives "3 days late".
      if (urgency === 'late') return daysRemaining === -1 ? '1 day late' : `${-daysRemaining} days late`
      if (daysRemaining === 0) return 'today'
      // One day has already become "tomorrow", so the plural "days" is right for whatever positive
      // count is left.
      return daysRemaining === 1 ? 'tomorrow' : `in ${daysRemaining} days`
    },
    rowTail: (trade, date, status) => ` (${trade}) · ${date === null ? '' : `due ${date}, `}${status}`,
    postponedTimes: (times) => ` · postponed ×${times}`,
    folderSays: (sentence) => `. On file: “${sentence}”`,
    inRegisterLead: ' · in the register ',
    // The colon sits directly against the reference, without the space that French puts there.
    dueAfterRef: (date, status) => `: ${date === null ? '' : `due ${date}, `}${status}`,
    ownerSays: (owner, description) => `${owner}: ${description}`,
    noneWithin7Days: 'Nothing due within 7 days.',
  },
  commitments: {
    empty: {
      noPieces: 'No document in the project folder.',
      noneCarry: 'No document in the project folder carries a commitment to extract.',
      noResult: 'No commitment extraction result is available for the documents in the project folder.',
      nonePending: 'No extracted commitment is waiting to be recorded in the register.',
    },
    partialResult: 'Some documents have no commitment extraction result.',
    caveat: {
      noResult: 'No commitment extraction result is available: the comparison covers only what the texts say directly.',
      partial: 'Some documents have no commitment extraction result: the comparison does not cover them.',
    },
    postponeReason: (source, author) =>
      `${source === 'email' ? 'written commitment' : 'commitment noted on site'} — ${author}`,
  },
  quote: (passage) => `“${passage}”`,

  worksheetRepair: {
    proposedByQuillbeam: 'proposed by Quillbeam',
    unverifiedSource: ' [Source unverified — review]',
    contradictedSource: ' [Source says otherwise — review]',
  },

  sheet: {
    offTopicLeftOut: 'Emails judged to have nothing to do with this site were left out.',
    delta: {
      title: (reportNumber) => `What changed since report no. ${reportNumber}`,
      stateTitle: 'State of the project folder',
      subtitle: (from, to) => `Site meeting of ${from} → ${to}`,
      newPiecesSince: (reportNumber, date) => `New documents since report no. ${reportNumber} (${date})`,
      inventory: 'Document inventory',
      inventoryNote: 'For each document, an excerpt from the start of the available text.',
      noNewPieces: 'No new document in the project folder.',
      commitmentsToRecord: 'Written commitments to record in the register',
      registerMoved: 'Register — what moved',
      registerState: 'Register — current state',
      noReference:
        'No issued site meeting report serves as a reference yet: the changes since a previous report cannot be established.',
      noMoves: 'No movement in the register since the last report.',
      move: {
        closed: 'closed',
        opened: 'opened',
        postponedTo: (date) => (date === null ? 'postponed with no date' : `postponed to ${date}`),
        broughtForwardTo: (date) => `brought forward to ${date}`,
        dated: (date) => `due date set to ${date}`,
      },
      // Just the noun takes a plural here, as "overdue" does not vary. Zero is plural: "0
      // deadlines overdue".
      overdueHeading: (count, sinceBase) =>
        `${count} deadline${plural(count)} overdue ${sinceBase ? 'since the last report' : 'in the register'}:`,
      decisionsWithoutAction: 'Decisions without an action in the register',
      thisWeek: 'To follow this week',
    },

    outstanding: {
      title: 'Outstanding points',
      subtitle: (date) =>
        `Register as of ${date} — open actions postponed or due within 7 days; undated ones from their second postponement`,
      heading: (count) => `${count} outstanding point${plural(count)}`,
      nothing: 'Nothing is outstanding in the register.',
      columns: ['Ref.', 'Action', 'Assigned to', 'Due', 'Postponed', 'What the folder says'],
      contractualPenalties: ' · contractual penalties',
      chains: 'Postponement chains',
      // Leaving out the reason gives "(report no. 4)", and a reason joins it in the same brackets
      // after a comma.
      chainStep: (date, reportNumber, reason) => date + aside([reportNumber && `report no. ${reportNumber}`, reason]),
    },

    reminders: {
      title: 'This week’s reminders',
      heading: (count) => `${count} reminder${plural(count)} to send`,
      none: 'No reminder needed this week.',
      columns: ['Contractor', 'Contact', 'Actions', 'Tone'],
      tone: {
        firm: 'firm — penalties recalled',
        firmWithoutPenalties: 'firm — postponements recalled',
        courteous: 'courteous — confirmation requested',
      },
      draftsNote: 'The drafts are below, to review before sending. Nothing leaves without your approval.',
      noReminderCommitted: 'No reminder — written commitment received',
      noReminderListed: 'No reminder — done according to a list, or removed',
      ownDeadlines: 'Your own deadlines',
      nobodysDeadlines: 'Nobody’s in particular — no reminder goes out',
    },

    prepare: {
      title: (meetingNumber) => `Agenda — ${meetingNumber ? `site meeting no. ${meetingNumber}` : 'next site meeting'}`,
      usualTime: (time) => `Date to be confirmed · usually at ${time}`,
      // Relies on empty strings as the French does: an empty time removes " at " along with it.
      subtitle: (day, time, place) => `${day}${time && ` at ${time}`}${place && ` · ${place}`}`,
      late: '1. Overdue actions',
      noLate: 'No overdue action.',
      week: '2. Due this week',
      commitments: (sinceReportNumber) =>
        `3. Written commitments received${sinceReportNumber ? ` since report no. ${sinceReportNumber}` : ''}`,
      decisions: '4. Decisions to confirm',
      decisionsEmpty: {
        found: 'No decision pending.',
        unread: 'The last report’s decisions are only sorted with a model.',
        partial: 'The last report’s decisions could not be sorted.',
      },
      meetingLine: (title, date, time) => `${title} — ${date} at ${time}`,
      expected: (sentence) => ` · expected: “${sentence}”`,
      defects: '5. Open defects',
      noDefects: (report) => `No open defect${report ? ` in report no. ${report}` : ''}.`,
      defectsElsewhere: 'For defects, see the register and the reports in the project folder.',
      contractSays: (sentence) => ` · contract: “${sentence}”`,
      followUps: '6. Follow-ups',
      attendance: '7. Attendance',
      // The preposition changes with the status ("from" or "for"), so it belongs to each branch
      // and not to the shared end of the sentence.
      absenceLine: (name, company, status, meetingNumber) =>
        `${name}${aside([company])} — ${
          status === 'absent' ? 'absent without apologies from' : 'apologies received for'
        } meeting no. ${meetingNumber}`,
      responsibleFor: ' · assigned ',
      summonsToConfirm: ' — attendance to confirm',
    },

    compare: {
      title: (a, b) => `Comparison ${a} → ${b}`,
      titleNoPair: 'Compare two reports',
      section: 'Comparison',
      needTwo: 'Two issued reports are needed to compare.',
      registerHeading: (a, dateA, b, dateB) => `Register — report no. ${a} (${dateA}) → report no. ${b} (${dateB})`,
      reportColumn: (reportNumber) => `Report no. ${reportNumber}`,
      rows: {
        openedAtMeeting: 'Opened at the meeting',
        closed: 'Closed',
        postponed: 'Postponed',
        openAtDate: 'Open at the report date',
        recipients: 'Recipients',
      },
      unchanged: 'What did not move',
      nothingSpans: 'Nothing spans both reports.',
      summaries: 'Summaries',
      decisions: 'Decisions',
      noDecisionsSummaryOnly: ' — no decision recorded (summary only)',
      noDecisions: ' — no decision recorded',
      defectsAtLast: 'Defects at the last report',
      noDefects: 'No defect recorded.',
      defectLine: (cleared, description, location, tradeCode) =>
        `${cleared ? 'Cleared' : 'Open'} — ${description}${aside([location, tradeCode])}`,
    },

    gaps: {
      dateMismatch: (registerDate, source, committedDate) =>
        ` — register: ${registerDate} · ${source === 'email' ? 'written commitment' : 'announced on site'}: ${committedDate}`,
      scheduleSays: (sentence) => ` · the schedule says “${sentence}”`,
      scheduleToUpdate: ' — schedule to update: ',
      declaredDone: (status) => ` — declared done in writing, still open in the register (${status})`,
      evidenceOnFile: (ref, date) => ` · the document is on file: ${ref} of ${date}`,
    },

    inconsistencies: {
      title: 'Discrepancies between the project folder and the register',
      subtitle: (piecesRead, date) => `${piecesRead} document${plural(piecesRead)} read · register as of ${date}`,
      // The plural changes the end of the word, so `plural`, which adds a letter, can't be used
      // and the whole word is chosen. Zero falls on the plural side.
      heading: (count) => `${count} ${count === 1 ? 'discrepancy' : 'discrepancies'} found`,
      empty: {
        found: 'No discrepancy found between the project folder and the register.',
        unread:
          'No discrepancy between the commitments already extracted, the attendance and the register. The documents themselves are only read with a model: without one, what a document says of an action, the penalty clauses and the decisions without an action are not searched.',
        partial: 'No discrepancy found, but the reading of the documents did not complete for part of the comparison.',
      },
      pieceSays: (description, status, pieceRef, sentence) =>
        ` — ${description} (${status}) · ${pieceRef}: “${sentence}”`,
      penaltyRisk: (times, date, status, clause) =>
        ` — postponed ×${times}, due ${date} (${status}) · contract: “${clause}”`,
      reportAlreadySays: ' · the report already says so',
      decisionWithoutAction: (description) => ` — decision without an action in the register: ${description}`,
      // Ends on "assigned " because the action's reference comes next, as after "responsable de ".
      absentOwner: (name, company, meetingNumber) =>
        `${name}${aside([company])} absent from meeting no. ${meetingNumber}, assigned `,
      dueSuffix: (date) => ` — due ${date}`,
      closedConfirmed: (closedRef, pieceRef, sentence) =>
        ` closed${closedRef && ` ${closedRef}`} — ${pieceRef} confirms: “${sentence}”`,
      verified: 'Confirmed closures',
    },

    answer: {
      inRegister: 'In the register',
      gapsToTreat: 'Discrepancies to treat',
      nothingOn: (question) =>
        `The project folder holds nothing on “${question}”. Rephrase, or drop in the document that speaks of it.`,
      noPieceMentions: (ref) => `No document mentions ${ref}.`,
      inRegisterLead: 'In the register, ',
      lastPieceLead: 'Last document: ',
      pieceLine: (title, date, excerpt) => ` — ${title} (${date}): “${excerpt}”`,
      historyLine: (title, date, excerpt) => ` ${title} (${date}) — “${excerpt}”`,
      // `timesWord` returns the complete expression, such as "twice" for 2, so the word "times"
      // must not be added here.
      postponedChain: (times, chain, finalDate) => ` Postponed ${timesWord(times)}: ${chain} → ${finalDate}.`,
      // Branches as the French does and must keep the same cases: with report 3 and an undated
      // open action it reads "opened at report no. 3, no date."
      actionSummary: (description, owner, trade, openedIn, state) =>
        ` — ${description}. Assigned to ${owner} (${trade}), ${openedIn ? `opened at report no. ${openedIn}, ` : ''}${
          state.closed
            ? `closed${state.reportNumber ? ` at report no. ${state.reportNumber}` : ''}`
            : state.date === null
              ? state.status
              : `due ${state.date} — ${state.status}`
        }.`,
      // `before` ends with a space and `after` starts with a comma, so the committed date goes
      // between them without spacing of its own.
      dateGap: (source, registerDate) => ({
        before: `The ${source === 'email' ? 'written commitment' : 'commitment noted on site'} says `,
        after: `, the register ${registerDate}`,
        proposal: ' — postponement proposed below.',
      }),
      doneGap: (source) => ({
        sentence: `The ${
          source === 'email' ? 'written commitment' : 'commitment noted on site'
        } declares the action done, the register keeps it open`,
        proposal: ' — closure proposed below.',
      }),
    },
  },
}
