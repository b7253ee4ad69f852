import type { Language, Report } from '../../core/siteRecords.ts'
import { MAKER_SITE } from '../../core/makerAddresses.ts'
import { logEntry } from '../app/log.ts'

// A report's PDF says, to people and to programs, that a model drafted it and a person validated it.

export interface ReportMark {
  appVersion: string
  reference: string
  validatedBy?: string
  provider?: string
  model?: string
  example?: Report['example']
  locale: Language
}

const SOURCE_TYPE = 'compositeWithTrainedAlgorithmicMedia'
const IPTC_DIGITAL_SOURCE_TYPE = `http://cv.iptc.org/newscodes/digitalsourcetype/${SOURCE_TYPE}`
const QUILLBEAM_XMP_NS = `${MAKER_SITE}/ns/1.0/`

/** A PDF that cannot be marked comes back as it was printed. */
export async function markPdf(pdf: Uint8Array, mark: ReportMark, now = new Date()): Promise<Uint8Array> {
  try {
    const { PDFDocument, PDFName } = await import('@pdfme/pdf-lib')
    const document = await PDFDocument.load(pdf, { updateMetadata: false })
    document.setProducer(toolOf(mark))
    document.setCreator(toolOf(mark))
    document.setSubject(`${metadataText(mark.reference, 120)} — ${markSentence(mark)}`)
    document.setKeywords(
      mark.example === 'prepared'
        ? ['Quillbeam', 'learning-example', 'supplied-draft']
        : ['Quillbeam', 'compte-rendu', 'AI-assisted', SOURCE_TYPE],
    )
    document.setModificationDate(now)
    const { context, catalog } = document
    const packet = context.stream(new TextEncoder().encode(xmpPacket(mark, now)), { Type: 'Metadata', Subtype: 'XML' })
    catalog.set(PDFName.of('Metadata'), context.register(packet))
    return await document.save({ useObjectStreams: false })
  } catch (error) {
    logEntry('error', 'pdf', `mark_failed: ${error instanceof Error ? error.name : 'unknown'}`)
    return pdf
  }
}

function markSentence({ example, validatedBy, locale }: ReportMark): string {
  const validator = metadataText(validatedBy)
  if (locale === 'en') {
    return example === 'prepared'
      ? 'Fictional learning example. Supplied draft edited in Quillbeam; no model generation during this exercise. Not issued.'
      : `Drafted with Quillbeam's AI, validated by ${validator || 'the coordinator'}.`
  }
  return example === 'prepared'
    ? 'Exemple fictif d’apprentissage. Brouillon fourni et corrigé dans Quillbeam ; aucune génération par un modèle pendant cet exercice. Non diffusé.'
    : `Rédigé avec l’IA de Quillbeam, validé par ${validator || 'le coordinateur'}.`
}

export function xmpPacket(mark: ReportMark, now = new Date()): string {
  const supplied = mark.example === 'prepared'
  const tool = xml(toolOf(mark))
  const validator = xml(metadataText(mark.validatedBy))
  const properties = Object.entries({
    'xmp:CreatorTool': tool,
    'xmp:MetadataDate': now.toISOString(),
    'pdf:Producer': tool,
    'dc:description': `<rdf:Alt><rdf:li xml:lang="x-default">${xml(markSentence(mark))}</rdf:li></rdf:Alt>`,
    'dc:creator': validator && `<rdf:Seq><rdf:li>${validator}</rdf:li></rdf:Seq>`,
    'Iptc4xmpExt:DigitalSourceType': !supplied && IPTC_DIGITAL_SOURCE_TYPE,
    'qb:generationMode': supplied && 'supplied-example',
    'qb:aiAssisted': !supplied && 'true',
    'qb:humanValidation': 'true',
    'qb:learningExample': xml(metadataText(mark.example, 32)),
    'qb:aiProvider': !supplied && xml(metadataText(mark.provider, 32)),
    'qb:aiModel': !supplied && xml(metadataText(mark.model, 64)),
    'qb:validatedBy': validator,
  })
  return [
    '<?xpacket begin="\ufeff" id="W5M0MpCehiHzreSzNTczkc9d"?>',
    '<x:xmpmeta xmlns:x="adobe:ns:meta/">',
    ' <rdf:RDF xmlns:rdf="http://www.w3.org/1999/02/22-rdf-syntax-ns#">',
    '  <rdf:Description rdf:about=""',
    '    xmlns:xmp="http://ns.adobe.com/xap/1.0/"',
    '    xmlns:dc="http://purl.org/dc/elements/1.1/"',
    '    xmlns:pdf="http://ns.adobe.com/pdf/1.3/"',
    '    xmlns:Iptc4xmpExt="http://iptc.org/std/Iptc4xmpExt/2008-02-29/"',
    `    xmlns:qb="${QUILLBEAM_XMP_NS}">`,
    ...properties.flatMap(([name, value]) => (value ? `   <${name}>${value}</${name}>` : [])),
    `   <qb:reference>${xml(metadataText(mark.reference, 120))}</qb:reference>`,
    '  </rdf:Description>',
    ' </rdf:RDF>',
    '</x:xmpmeta>',
    '<?xpacket end="w"?>',
  ].join('\n')
}

function toolOf({ appVersion }: ReportMark): string {
  return `Quillbeam ${metadataText(appVersion, 32)}`
}

function metadataText(value: unknown, max = 200): string {
  if (typeof value !== 'string') return ''
  return value
    .replace(/\p{Cc}/gu, '')
    .trim()
    .slice(0, max)
}

function xml(value: string): string {
  return value.replaceAll('&', '&amp;').replaceAll('<', '&lt;').replaceAll('>', '&gt;').replaceAll('"', '&quot;')
}
