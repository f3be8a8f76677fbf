import { type Facts, MAX_OUTPUTS } from './wish.ts'

const OF_EACH =
  /\b(?:each|every|per) (?:video|film|recording|file|one of (?:them|the (?:videos|films)))\b|\beach of (?:them|the (?:two )?(?:videos|films))\b/i

/** "3 from each video" are six of two. */
export const countOfAll = (
  count: number | undefined,
  text: string,
  { videoCount }: Facts,
): number | undefined =>
  count && Math.min(MAX_OUTPUTS, count * (OF_EACH.test(text) ? Math.max(1, videoCount) : 1))
