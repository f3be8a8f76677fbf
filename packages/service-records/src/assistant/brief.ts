import { z } from 'zod/mini'

import { orMissing, orNull } from '../lenient.ts'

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
  summary: z.pipe(
    z.optional(z.string()),
    z.transform((summary) => cleanStyleSummary(summary) ?? undefined),
  ),
  colors: z.optional(z.array(z.string())),
  /** Where none is named, the saved one joins; null keeps it out. */
  logo: z.nullish(z.string()),
  kits: z.optional(z.array(z.string())),
})

const briefReferencesSchema = z.object({
  links: z.optional(
    z.array(z.object({ url: z.string(), kind: z.enum(['web', 'image', 'video']), use: useSchema })),
  ),
  media: z.optional(z.array(z.object({ mediaId: z.string(), use: useSchema }))),
  priorProject: z.nullish(projectRevisionRefSchema),
})

export const ASPECTS = ['9:16', '16:9', '1:1'] as const
export type Aspect = (typeof ASPECTS)[number]

/** The job that the assistant proposes. */
export const agentBriefSchema = z.object({
  goal: z.enum(['EDIT', 'CLIPS', TEASER_GOAL]),
  request: z.string(),
  format: z.object({ aspect: z.enum(ASPECTS) }),
  outputs: z.int(),
  language: z.string(),
  platforms: z.array(z.string()),
  /** The sources, in order. */
  media: z.array(z.string()),
  baseProject: z.nullish(projectRevisionRefSchema),
  tier: z.string(),
  level: orMissing(z.enum(['basic', 'advanced'])),
  refs: orMissing(briefReferencesSchema),
  style: orMissing(briefStyleSchema),
  resources: orMissing(z.array(z.object({ mediaId: z.string(), note: z.nullish(z.string()) }))),
  editStyle: orMissing(z.object({ family: editStyleChoiceSchema })),
  /** What becomes of the clips that are there, and which new ones differ from the others. */
  clips: orMissing(
    z.array(
      z.object({
        projectId: z.optional(z.string()),
        becomes: z.enum(['kept', 'changed', 'replaced', 'new']),
        aspect: z.optional(z.enum(ASPECTS)),
        style: z.optional(briefStyleSchema),
        lasting: z.optional(z.string()),
        isAsLong: z.optional(z.boolean()),
        isBeside: z.optional(z.boolean()),
      }),
    ),
  ),
})
export type AgentBrief = z.infer<typeof agentBriefSchema>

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
