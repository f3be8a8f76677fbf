import { z } from 'zod/mini'

import { orMissing, orNull } from '../lenient.ts'
import { countSchema, listOf } from '../limited.ts'
import { clipStorySchema, partSchema, shownPartSchema, stretchSchema } from './clip-story.ts'
import { ASPECTS, plannedClipSchema } from './planned-clip.ts'

export const EDIT_STYLE_FAMILIES = [
  'minimal',
  'bold',
  'info',
  'elegant',
  'fun',
  'aesthetic',
] as const
export type EditStyleFamily = (typeof EDIT_STYLE_FAMILIES)[number]
export type EditStyleChoice = EditStyleFamily | 'auto'

export const editStyleChoiceSchema = z.enum([...EDIT_STYLE_FAMILIES, 'auto'])

export const TEASER_GOAL = 'TEASER'

const SUMMARY_SEPARATOR = '·'

// In the interface's languages; a summary of the style says nothing of its lettering.
const TYPOGRAPHY_WORDS = [
  'letra',
  'letter',
  'lettre',
  'font',
  'fuente',
  'tipograf',
  'typograph',
  'police',
  'caracter',
  'carattere',
  'subtit',
  'sottotit',
  'sous-titre',
  'caption',
  'legenda',
  'legende',
  'titul',
  'titol',
  'titre',
  'title',
  'text',
  'testo',
]

const useSchema = z.enum(['style', 'format', 'both'])
const projectRevisionRefSchema = z.object({ projectId: z.string(), revision: z.int() })

const briefStyleSchema = z.object({
  summary: z.optional(
    z.pipe(
      z.string(),
      z.transform((summary) => cleanStyleSummary(summary) ?? undefined),
    ),
  ),
  colors: z.optional(listOf(z.string())),
  logo: z.optional(z.string()),
  kits: z.optional(listOf(z.string())),
})

const briefReferencesSchema = z.object({
  links: z.optional(
    listOf(z.object({ url: z.string(), kind: z.enum(['web', 'image', 'video']), use: useSchema })),
  ),
  media: z.optional(listOf(z.object({ mediaId: z.string(), use: useSchema }))),
  priorProject: z.nullish(projectRevisionRefSchema),
})

const foreseenResultSchema = z.object({
  title: z.string(),
  headline: z.string(),
  score: z.nullable(z.number()),
  aspect: z.enum(ASPECTS),
  parts: listOf(shownPartSchema).check(z.minLength(1)),
  /** What it was asked for */
  topics: z.optional(listOf(z.string())),
  /** The same as people read it: the film alone is none of it. */
  wishes: z.optional(listOf(z.string())),
  /** Things by which it is told apart from others of its films */
  subjects: z.optional(listOf(z.string())),
  /** The finished clip that it shows anew */
  projectId: z.optional(z.string()),
  /** Tells it from all others of its plan, whatever it shows */
  id: z.optional(z.string()),
  story: orMissing(clipStorySchema),
  /** Somebody has chosen what is said in it, whatever length others are to have. */
  isExact: z.optional(z.literal(true)),
  /** Somebody has chosen its title. */
  isNamed: z.optional(z.literal(true)),
})
/** What a result of a plan will show, once that was looked up. */
export type ForeseenResult = z.infer<typeof foreseenResultSchema>

/** Tells what these parts show from all else. */
export const partsKeyOf = (parts: z.infer<typeof partSchema>[]): string =>
  JSON.stringify(parts.map(({ mediaId, startMs, endMs }) => [mediaId, startMs, endMs]))

/** Tells a result from all others; the same moment may be planned in two shapes. */
export const resultKeyOf = ({ id, projectId, aspect, parts }: ForeseenResult): string =>
  id ?? JSON.stringify([projectId, aspect, partsKeyOf(parts)])

export const MOST_OUTPUTS = 50
/** In characters: all of it is read again whenever its plan is priced. */
const LONGEST_REQUEST = 200_000

/** The job that the assistant proposes. */
export const agentBriefSchema = z.object({
  goal: z.enum(['EDIT', 'CLIPS', TEASER_GOAL]),
  request: z.string().check(z.maxLength(LONGEST_REQUEST)),
  format: z.object({ aspect: z.enum(ASPECTS) }),
  outputs: countSchema,
  language: z.string(),
  platforms: listOf(z.string()),
  /** The sources, in order. */
  media: listOf(z.string()),
  baseProject: z.nullish(projectRevisionRefSchema),
  tier: z.string(),
  level: orMissing(z.enum(['basic', 'advanced'])),
  refs: orMissing(briefReferencesSchema),
  style: orMissing(briefStyleSchema),
  resources: orMissing(listOf(z.object({ mediaId: z.string(), note: z.nullish(z.string()) }))),
  editStyle: orMissing(z.object({ family: editStyleChoiceSchema })),
  /** What becomes of the clips that are there, and which new ones differ from the others. */
  clips: orMissing(listOf(plannedClipSchema)),
  /** What clips from before say that no other one says which is called like them */
  former: orMissing(listOf(z.object({ projectId: z.string(), says: z.string() }))),
  /** Those that stay are to stand in another order than they do. */
  isOrdered: orMissing(z.boolean()),
  /** Nobody has said how many outputs there are to be. */
  isCountOpen: orMissing(z.boolean()),
  /** The plan has told what will be shown. */
  isForeseen: orMissing(z.boolean()),
  results: orMissing(listOf(foreseenResultSchema)),
  /** What its new clips may show instead, or others beside them, the likeliest first, and what was taken out */
  others: orMissing(listOf(foreseenResultSchema)),
  /** What those finished clips would show that it doesn't make anew, if it did */
  joining: orMissing(listOf(foreseenResultSchema)),
  /** Finished clips as they are, also those from before, and stories that it doesn't offer, for its clips to show as well */
  further: orMissing(listOf(foreseenResultSchema)),
  /** What new clips were to show by earlier plans, or those of earlier versions */
  shows: orMissing(
    listOf(
      z.extend(partSchema, {
        title: z.string(),
        score: z.nullable(z.number()),
        parts: z.optional(listOf(stretchSchema)),
        isExact: z.optional(z.literal(true)),
        topics: z.optional(listOf(z.string())),
      }),
    ),
  ),
  /** What a plan has told before, and nobody wants */
  refused: orMissing(listOf(partSchema)),
})
export type AgentBrief = z.infer<typeof agentBriefSchema>
export type Level = NonNullable<AgentBrief['level']>

/** Whether a plan does anything: from one that somebody has emptied, they still have to choose. */
export const doesAnything = ({
  clips = [],
  outputs,
  isOrdered = false,
}: Pick<AgentBrief, 'clips' | 'outputs' | 'isOrdered'>): boolean =>
  outputs > 0 || isOrdered || clips.some(({ becomes, isBack }) => becomes === 'replaced' || isBack)

export const briefEstimateSchema = z.object({
  minutesMin: z.number(),
  minutesMax: z.number(),
  /** The sources are already prepared. */
  prepared: z.boolean(),
  creditsMin: z.nullish(z.number()),
  creditsMax: z.nullish(z.number()),
  creditsExpected: z.nullish(z.number()),
  affordable: z.nullish(z.boolean()),
})
export type BriefEstimate = z.infer<typeof briefEstimateSchema>

/** The answer of POST "agentruns/estimate". */
export const levelEstimatesSchema = z.object({
  basic: z.nullable(briefEstimateSchema),
  advanced: z.nullable(briefEstimateSchema),
})
export type LevelEstimates = z.infer<typeof levelEstimatesSchema>

export const savedStyleSchema = orNull(
  z.pipe(
    z.object({ summary: z.nullish(z.string()), colors: z.nullish(z.array(z.string())) }),
    z.transform(({ summary, colors }) => ({
      summary: cleanStyleSummary(summary),
      colors: colors ?? [],
      hasBrandAssets: false,
    })),
  ),
)

/** The logo comes from the saved brand alone. */
export type SavedStyle = NonNullable<z.infer<typeof savedStyleSchema>> & { logo?: string }

export function isEditStyleFamily(value: unknown): value is EditStyleFamily {
  return EDIT_STYLE_FAMILIES.some((family) => family === value)
}

export function isEditStyleChoice(value: unknown): value is EditStyleChoice {
  return value === 'auto' || isEditStyleFamily(value)
}

export function briefEditStyleOf(brief: AgentBrief): EditStyleChoice | null {
  const family = brief.editStyle?.family
  return isEditStyleChoice(family) ? family : null
}

export function runEditStyleOf(run: {
  editStyle?: { family?: unknown; inspiration?: unknown } | null
}): { family: EditStyleFamily; inspiration: string | null } | null {
  const { family, inspiration } = run.editStyle ?? {}
  if (!isEditStyleFamily(family)) return null
  return { family, inspiration: typeof inspiration === 'string' ? inspiration : null }
}

/** The pieces of a style's summary that don't speak of lettering, or null when none is left. */
export function cleanStyleSummary(summary: string | null | undefined): string | null {
  const pieces = (summary ?? '').split(SUMMARY_SEPARATOR).map((piece) => piece.trim())
  const kept = pieces.filter((piece) => piece !== '' && !namesTypography(piece))
  return kept.length === 0 ? null : kept.join(` ${SUMMARY_SEPARATOR} `)
}

function namesTypography(piece: string): boolean {
  const plain = piece.normalize('NFD').replace(/\p{M}/gu, '').toLowerCase()
  return TYPOGRAPHY_WORDS.some((word) => plain.includes(word))
}
