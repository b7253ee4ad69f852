/*
 * Lays out samples of the shared components on a single page, in titled groups, with the texts
 * they show written in place. Two tables at the top feed the colour and type samples, which read
 * the style sheets' custom properties by name. A few pieces of local state make some samples
 * answer: choices, language, day, switch and sheet take their value from it and write back through
 * its setters. Nothing is loaded or saved, so a reload brings back the starting values.
 */
import { Check, Download, FolderOpen, Pencil, Search } from 'lucide-react'
import { type ReactNode, useState } from 'react'
import { Button } from './Button.tsx'
import { Choice, Choices, OneOf } from './Choice.tsx'
import { Counters } from './Counters.tsx'
import { Crumbs } from './Crumbs.tsx'
import { DayField } from './DayField.tsx'
import { Dot, Marked, Working } from './Dot.tsx'
import { Cells, Field, Select, TextArea } from './Field.tsx'
import { Icon } from './Icon.tsx'
import { Notice } from './Notice.tsx'
import { Door, Empty, PageHead, Panel, SectionHead } from './Page.tsx'
import { FeedRow } from './FeedRow.tsx'
import { Sheet } from './Sheet.tsx'
import { Switch } from './Switch.tsx'
import { CiteMark, Count, Ref, Tag } from './Tag.tsx'
import { Prose, typeset } from './typeset.tsx'
import './Parts.css'

/**
 * Each pair is a custom property's name without its dashes, then the words beside the swatch:
 * 'paper' paints `var(--paper)` and prints `--paper`. The name is React's key as well, so it may
 * stand here once only. A name that no style sheet defines raises no error; its swatch just stays
 * transparent. A colour added to the style sheets appears here only once it gets a line.
 */
const colours = [
  ['paper', 'Paper, all that is read'],
  ['board', 'Board, the frame'],
  ['white', 'White, where one writes'],
  ['pointed', 'Under the pointer'],
  ['wash', 'Blue wash, chosen'],
  ['ink', 'Ink'],
  ['second', 'Second ink'],
  ['third', 'Third ink, tags and placeholders'],
  ['blue', 'Blue pencil, the accent'],
  ['red', 'Red pencil, late'],
  ['amber', 'Amber, moved or due soon'],
  ['green', 'Green, done'],
  ['edge', 'Field edge, dashed frames'],
  ['rule', 'Rule'],
  ['line', 'Line'],
] as const

/**
 * Here the first word names a property that must hold a whole `font` value, size and family
 * included, because it is set through the shorthand: 'page-title' becomes `font:
 * var(--page-title)`. If the property is undefined, the sample silently takes the font of its
 * surroundings, so a wrong name looks like plain text and not like a fault. Names are keys here
 * too and must differ, while sample texts may repeat, as 'second-line' and 'smallest' do to let
 * the sizes be compared.
 */
const voices = [
  ['page-title', 'Réunion n°19'],
  ['worksheet-title', 'Ordre du jour'],
  ['site-name', 'Résidence Kerprigent'],
  ['section-title', 'Points en retard'],
  ['reading', 'Texte à lire, œuvre'],
  ['quoted', '« Pose semaine 30. »'],
  ['counter', '1 248'],
  ['register-line', 'Livrer les menuiseries'],
  ['handled', 'Texte à manier 17/07/2026 → ≥ ⌘K ⇧'],
  ['second-line', 'EM-03 · à trier'],
  ['smallest', 'EM-03 · à trier'],
  ['file-name', 'KPR_DOE_GO.pdf'],
] as const

/** Every small part on one page, for whoever draws a screen: `/#parts` in the development server. */
export function Parts() {
  // Shared by both rows of choices, the plain and the underlined. 'Relances' stands in each, so at
  // first it is pressed in both; a click on 'CR 10' presses that one and leaves the upper row with
  // none pressed. A text that is in neither row would leave both without a pressed button.
  const [chosen, setChosen] = useState('Relances')
  // Compared with the option values, which are the shown texts themselves, so the starting word
  // must match one of them to the letter or no radio is checked. It moves this sample only and
  // leaves the language of the interface as it is.
  const [language, setLanguage] = useState('Français')
  // Kept as an ISO day, though the fields show it as 21/07/2026. Two day fields share it, the
  // single one and the one inside `Cells`: typing 24/12/2026 in one stores '2026-12-24', and the
  // other follows. Emptying either stores '' and clears both. A half-typed text stays in its own
  // field and does not get here.
  const [day, setDay] = useState('2026-07-21')
  // The sheet is in the tree only while this is true, so each opening mounts it afresh. A press
  // beside it, the refusing button and the accepting button set it back to false; the button for a
  // copy has no handler and leaves it open.
  const [sheet, setSheet] = useState(false)
  // The switch draws what it is given, so its setter has to be passed along with the value, or the
  // sample would not move.
  const [on, setOn] = useState(true)
  // The samples are chosen to show cases side by side. `as const` on the button kinds keeps them
  // from widening to `string`, which `Button` would refuse; a kind added there must be added to
  // this list by hand. The toned counters have values other than 0, because at 0 `Counters` drops
  // the tone. The row tagged 'A-104' passes a width of 52, giving `--tag: 52px`, while the other
  // rows pass none and leave the property unset.
  return (
    <main className="parts">
      <div>
        <Group title="Colours">
          {colours.map(([name, text]) => (
            <p key={name} className="parts-line">
              <span className="parts-swatch" style={{ background: `var(--${name})` }} />
              <span>{text}</span>
              <span className="file-name">--{name}</span>
            </p>
          ))}
        </Group>
        <Group title="Type">
          {voices.map(([name, text]) => (
            <p key={name} className="parts-line">
              <span style={{ font: `var(--${name})` }}>{text}</span>
              <span className="file-name">--{name}</span>
            </p>
          ))}
          <p className="parts-line">
            <span className="over-title">KPR — Registre perpétuel</span>
            <span className="file-name">.over-title</span>
          </p>
        </Group>
      </div>
      <div>
        <Group title="Buttons">
          {(['main', 'ordinary', 'plain', 'link'] as const).map((kind) => (
            <p key={kind} className="parts-side">
              <Button kind={kind}>Enregistrer</Button>
              <Button kind={kind} icon={Check}>
                Solder
              </Button>
              <Button kind={kind} small>
                Valider
              </Button>
              <Button kind={kind} disabled>
                Éteint
              </Button>
              <span className="second-line">{kind}</span>
            </p>
          ))}
        </Group>
        <Group title="Choices and fields">
          <Choices label="Feuilles">
            {['Ce qui a changé', 'Relances', 'Incohérences'].map((text) => (
              <Choice key={text} text={text} chosen={text === chosen} onClick={() => setChosen(text)} />
            ))}
          </Choices>
          <Choices label="Pièces" underlined>
            {['Tout', 'CR 10', 'EM 3', 'Relances'].map((text) => (
              <Choice key={text} text={text} chosen={text === chosen} onClick={() => setChosen(text)} />
            ))}
          </Choices>
          <OneOf
            label="Langue"
            options={['Comme le système', 'Français', 'English'].map((text) => ({ value: text, text }))}
            value={language}
            onChoose={setLanguage}
          />
          <div className="parts-fields">
            <Field label="Responsable" placeholder="Entreprise" />
            <Field label="Adresse" missing hint="adresse manquante" />
            <Select label="Lot">
              <option>ETA</option>
              <option>GO</option>
            </Select>
            <DayField label="Échéance" value={day} onDay={setDay} />
          </div>
          <TextArea label="Description" defaultValue="34 logements et deux commerces, R+4 sur un niveau de sous-sol" />
          <Cells>
            <Field label="Action" defaultValue="Reprendre l’étanchéité des acrotères" />
            <Select label="Lot">
              <option>ETA</option>
              <option>GO</option>
            </Select>
            <DayField label="Échéance · report" value={day} onDay={setDay} />
          </Cells>
        </Group>
        <Group title="Switches">
          <div className="switches">
            <Switch
              title="Mesure d’usage"
              detail="Des comptes — jamais un contenu, un nom, une adresse."
              on={on}
              onSwitch={setOn}
            />
          </div>
        </Group>
        <Group title="Text, references and marks">
          <p className="prose">
            <Ref onClick={() => {}}>A-124</Ref>{' '}
            {typeset(
              '— Livrer les menuiseries extérieures de la cage C : « pose semaine 30 ! » · en retard de 5 j ; la maîtrise d’œuvre attend toujours une date',
              <CiteMark n={3} />,
            )}
          </p>
          <Prose>{'Quand est livrée la cage C ? « Nous confirmons la livraison le 24 juillet. »'}</Prose>
          <p className="parts-side">
            <CiteMark n={1} />
            <CiteMark n={2} cited />
            <Tag>ELEC</Tag>
            <Count>3</Count>
            <Count red>12</Count>
            <Ref>A-098</Ref>
          </p>
        </Group>
        <Group title="Urgency and state">
          <p className="parts-side">
            <Marked kind="late">En retard</Marked>
            <Marked kind="due-this-week">Sous 7 jours</Marked>
            <Marked kind="open">Ouverte</Marked>
            <Marked kind="closed">Soldée</Marked>
          </p>
          <p className="parts-side">
            <Marked kind="reachable">Joignable</Marked>
            <Marked kind="local">Sur ce poste</Marked>
            <Marked kind="off">Sans modèle</Marked>
            <Marked kind="failing">En échec</Marked>
          </p>
          <Working>Le modèle relit la feuille</Working>
        </Group>
        <Group title="Icons">
          <div className="parts-side">
            <Icon of={FolderOpen} size={20} />
            <Icon of={Search} />
            <Icon of={Pencil} size={14} />
            <Dot kind="recording" />
            <Crumbs code="KPR" site="Résidence Kerprigent" view="Registre" />
          </div>
        </Group>
      </div>
      <div>
        <Group title="Rows">
          <div className="parts-rows">
            <FeedRow tag="EM" title="Au repos" second="EM-02 · Loïc Tanguy" side="09:15" />
            <FeedRow tag="EM" title="Ouverte au centre" second="EM-02 · Loïc Tanguy" side="09:15" chosen />
            <FeedRow tag="PH" title="En cours de lecture" second="PH-23 · en lecture" side="09:15" busy />
            <FeedRow
              tag="A-104"
              tagWidth={52}
              title="Remettre la partie A du DOE gros œuvre, plans de récolement compris"
              second="Moussa Diarra"
              side="10/07/2026"
              late
            />
          </div>
        </Group>
        <Group title="Counters">
          <Counters
            counters={[
              { label: 'Ouvertes', value: 8 },
              { label: 'En retard', value: 3, tone: 'red' },
              { label: 'Reportées ≥ 2', value: 1, tone: 'amber' },
              { label: 'Soldées', value: 4, tone: 'muted' },
            ]}
          />
        </Group>
        <Group title="An empty place">
          <Empty sentence="Aucune pièce au dossier. Déposez des fichiers sur la fenêtre : plans, marchés, photos.">
            <Door name="Relances" text="« Rédige les relances à envoyer cette semaine. »" />
            <Door name="Ouvrir un dossier" />
          </Empty>
        </Group>
        <Group title="A question inside a page">
          <Panel
            title="Registre en attente"
            text="La façon dont le classeur écrit ses dates n’est pas lisible : 03/04/2026."
          >
            <Button>Jour d’abord</Button>
            <Button>Mois d’abord</Button>
            <Button kind="plain">Écarter</Button>
          </Panel>
        </Group>
        <Group title="Notices and sheets">
          <Notice tag="OK" ok title="Registre mis à jour" lines={['A-124 reportée au 24/07/2026 — reportée ×1']} />
          <Notice title="Dossier non ouvert" lines={['Le dossier n’existe plus à cet endroit.']} />
          <Button onClick={() => setSheet(true)}>Ouvrir une feuille</Button>
        </Group>
      </div>
      <div className="parts-wide">
        <PageHead
          over="KPR — Registre perpétuel"
          title="Registre d’actions"
          intro="Les actions non soldées se reportent de compte-rendu en compte-rendu, avec leur chaîne de reports."
          tools={
            <Button kind="link" icon={Download}>
              Exporter (.xlsx)
            </Button>
          }
        />
      </div>
      {sheet && (
        <Sheet
          over="Avant de commencer"
          title="Les conditions de la bêta"
          intro="Quillbeam est diffusé en bêta publique, gratuite. Voici l’essentiel ; le texte complet est en dessous."
          onOutside={() => setSheet(false)}
          foot={
            <>
              <Button>Enregistrer une copie</Button>
              <span className="gap" />
              <Button onClick={() => setSheet(false)}>Refuser et quitter</Button>
              <Button kind="main" onClick={() => setSheet(false)}>
                J’accepte ces conditions
              </Button>
            </>
          }
        >
          <Prose>Le modèle se trompe. Ce qu’il rate, mesuré et daté, tient sur une page de l’application.</Prose>
        </Sheet>
      )}
    </main>
  )
}

/**
 * Puts a section's title over its samples. The head is drawn with `ink`, as the samples follow it
 * at once. Children are placed as they come, with no wrapper, so a group whose samples should
 * stand in a line brings its own, such as `parts-side`.
 */
function Group({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="parts-group">
      <SectionHead title={title} ink />
      {children}
    </section>
  )
}
