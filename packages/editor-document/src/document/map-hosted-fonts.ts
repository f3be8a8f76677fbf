/*
 * Replaces system fonts throughout a project and records what was replaced. The walk goes from
 * captions and layers down to single items, and each step returns its input object when nothing
 * below it changed, so identity tells changed from unchanged. One `found` object is passed through
 * the whole walk and collects the replacements. Records noted as naming hosted fonts are skipped
 * on later calls, which keeps repeated mapping of an edited project cheap.
 */
import { type Composition, type Layer, type TimelineItem } from '../items/index.ts'
import {
  hostedFallbackOf,
  hostedFontFallbacks,
  mergeEqualRuns,
  type TextRun,
} from '../text/index.ts'
import { isValidated, namesHostedFonts, noteHostedFonts } from '../validated.ts'

const DEFAULT_FAMILY = hostedFontFallbacks.Arial

/**
 * The project with every system font replaced by the hosted one it is drawn with. `renamed` tells
 * what was replaced; its empty name stands for texts that named no family.
 */
export function mapHostedFonts(project: Composition): {
  project: Composition
  renamed: Map<string, string>
} {
  const found = { renamed: new Map<string, string>(), namelessTexts: false }
  const { captions, timeline } = project
  const mapLayer = (layer: Layer) => mapOnce(layer, () => mapLayerFonts(layer, found))
  const mapped: Composition = {
    ...project,
    ...(captions && { captions: mapOnce(captions, () => mapCaptionFonts(captions, found)) }),
    timeline: {
      ...timeline,
      layers: timeline.layers.map(mapLayer),
      ...(timeline.layersAboveCaptions && {
        layersAboveCaptions: timeline.layersAboveCaptions.map(mapLayer),
      }),
    },
  }
  // This has to follow the building of `mapped`, because the walk is what sets the flag.
  if (found.namelessTexts) found.renamed.set('', DEFAULT_FAMILY)
  // `mapped` is a new object even when nothing changed, so the number of replacements decides;
  // without one the caller gets the project itself back.
  return { project: found.renamed.size > 0 ? mapped : project, renamed: found.renamed }
}

type Found = { renamed: Map<string, string>; namelessTexts: boolean }

function mapOnce<Value extends object>(record: Value, map: () => Value): Value {
  if (namesHostedFonts(record)) return record
  const mapped = map()
  // Only a record that came through unchanged is noted. A changed one gives way to a new object,
  // which is walked and noted on the next call.
  if (mapped === record) noteHostedFonts(record)
  return mapped
}

function mapLayerFonts(layer: Layer, found: Found): Layer {
  const clips = layer.clips.map((item) =>
    mapOnce(item, () => mapFonts(item, found) as TimelineItem),
  )
  return clips.every((item, index) => item === layer.clips[index]) ? layer : { ...layer, clips }
}

function mapCaptionFonts(
  captions: NonNullable<Composition['captions']>,
  found: Found,
): NonNullable<Composition['captions']> {
  // The transcripts stay out of the walk and are put back as the same object.
  const { transcripts, ...settings } = captions
  const mapped = mapFonts(settings, found) as typeof settings
  // The caption style is not inside a text definition, so the walk does not fill in its missing
  // family and it is done here.
  const style = withFamily(mapped.style, found)
  return mapped === settings && style === mapped.style
    ? captions
    : { ...mapped, style, transcripts }
}

type PlainRecord = Record<string, unknown>

/** A value with the fonts of all texts inside it mapped; the same value when none changed. */
function mapFonts(value: unknown, found: Found): unknown {
  // Validated words are returned without a walk, as there may be thousands of them.
  if (typeof value !== 'object' || value === null || isValidated(value, 'words')) return value
  if (Array.isArray(value)) {
    const entries = value.map((entry) => mapFonts(entry, found))
    return entries.every((entry, index) => entry === value[index]) ? value : entries
  }
  const record = value as PlainRecord
  // Only parts that differ are collected, so a record without changes keeps its identity.
  const changes: PlainRecord = {}
  for (const [key, part] of Object.entries(record)) {
    const mapped = key === 'fontFamily' ? mapFamilies(part, found) : mapFonts(part, found)
    if (mapped !== part) changes[key] = mapped
  }
  const mapped = Object.keys(changes).length > 0 ? { ...record, ...changes } : record
  // The text is handled after its parts, so the merge compares runs by their replaced families.
  return isTextDefinition(mapped) ? mapTextDefinition(mapped, mapped !== record, found) : mapped
}

function mapFamilies(families: unknown, found: Found): unknown {
  if (Array.isArray(families)) {
    // A list keeps its order and its hosted names: `['Helvetica', 'Lato']` becomes `['Arimo',
    // 'Lato']`.
    const mapped = families.map((family) => mapFamilies(family, found))
    return mapped.every((family, index) => family === families[index]) ? families : mapped
  }
  const fallback = typeof families === 'string' ? hostedFallbackOf(families) : undefined
  if (!fallback) return families
  found.renamed.set(fallback.systemFamily, fallback.hostedFamily)
  return fallback.hostedFamily
}

type TextLike = { value: string; runs: TextRun[]; style: { fontFamily?: string | string[] } }

function isTextDefinition(record: PlainRecord): record is PlainRecord & TextLike {
  const { value, runs, style } = record
  return (
    typeof value === 'string' && Array.isArray(runs) && typeof style === 'object' && style !== null
  )
}

/** Runs that told two fonts apart may be equal now, and a text may not hold equal neighbours. */
function mapTextDefinition(text: TextLike, isChanged: boolean, found: Found): TextLike {
  const style = withFamily(text.style, found)
  if (!isChanged && style === text.style) return text
  return { ...text, style, runs: mergeEqualRuns(text.runs) }
}

function withFamily<Style extends { fontFamily?: string | string[] }>(
  style: Style,
  found: Found,
): Style {
  // The length test covers both an empty string and an empty list, which count as naming no
  // family.
  if (style.fontFamily !== undefined && style.fontFamily.length > 0) return style
  found.namelessTexts = true
  return { ...style, fontFamily: DEFAULT_FAMILY }
}
