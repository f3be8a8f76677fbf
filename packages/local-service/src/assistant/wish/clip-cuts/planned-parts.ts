import type { Stretch } from '../../../choosing/index.ts'
import { toldPartsOf } from '../../../runs/record/taken.ts'
import type { Wish } from '../wish.ts'

/** What an open plan will show of a finished clip that it changes */
export function plannedParts(
  { clips = [], foreseen = [] }: Wish,
  id: string,
): Stretch[] | undefined {
  const clip = clips.find(({ projectId }) => projectId === id)
  if (clip?.becomes !== 'changed') return undefined
  const parts = foreseen.find(({ projectId }) => projectId === id)?.parts
  return clip.cut?.parts ?? (parts && toldPartsOf(parts))
}
