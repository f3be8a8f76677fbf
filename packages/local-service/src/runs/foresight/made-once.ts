import { type ForeseenResult, partsKeyOf } from '@kavrix/service-records'

import { type Brief, isMade } from '../brief.ts'

type Found = Brief & { results: ForeseenResult[] }

/** A plan that makes no new clip twice: of versions that a message has given one shape, the first one is left. */
export function madeOnce(plan: Found): Found {
  const { clips, outputs, results } = plan
  const keyOf = ({ aspect, parts }: ForeseenResult): string => aspect + partsKeyOf(parts)
  const isDouble = (each: ForeseenResult, at: number): boolean =>
    !each.projectId &&
    results.slice(0, at).some((other) => !other.projectId && keyOf(other) === keyOf(each))
  const doubles = results.flatMap((each, at) => (isDouble(each, at) ? at : []))
  if (doubles.length === 0) return plan
  const made = clips?.filter(isMade) ?? []
  return {
    ...plan,
    clips: clips?.filter((clip) => !doubles.includes(made.indexOf(clip))),
    outputs: outputs - doubles.length,
    results: results.filter((_each, at) => !doubles.includes(at)),
  }
}
