import { z } from 'zod'

const fraction = z.number().min(0).max(1)

/** A region that cannot be shown counts as none, so the layout's own takes its place. */
const SourceRegion = z
  .object({ x: fraction, y: fraction, width: fraction, height: fraction })
  .refine(({ x, y, width, height }) => x < 1 && y < 1 && width > 0 && height > 0)

const CellRegion = z.object({
  cellId: z.string(),
  sourceCropRegion: SourceRegion.nullable().catch(null),
  cellTransform: z.null().catch(null),
})

const LayoutPreference = z.object({
  cellRegions: z
    .array(z.unknown())
    .transform((regions) => regions.flatMap((region) => CellRegion.safeParse(region).data ?? [])),
  /** The boundaries of a stacked layout from top to bottom, as fractions of the height. */
  splits: z.array(z.number()).nullable().catch(null),
  savedAt: z.number().catch(0),
})

/** By layout id. */
export type LayoutPreferences = Record<string, z.infer<typeof LayoutPreference>>

/** Never fails: what cannot be read is left out. */
export function readLayoutPreferences(value: unknown): LayoutPreferences {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return {}
  return Object.fromEntries(
    Object.entries(value).flatMap(([id, stored]) => {
      const { data } = LayoutPreference.safeParse(stored)
      return data ? [[id, data]] : []
    }),
  )
}
