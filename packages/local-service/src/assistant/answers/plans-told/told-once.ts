/** Something that holds of clips, in the words for one of them or for several */
export type Feature = { key: string; told: (count: number) => string }

const LISTED = ', '

export const listed = (features: Feature[], count: number): string =>
  features.map(({ told }) => told(count)).join(LISTED)

/**
 * What all clips have in common, and what only some have beside that, by their places: whoever reads that four of
 * five become wide, and then that one loses a sentence and becomes wide, looks for the fifth.
 */
export function toldOnce(clips: Feature[][]): {
  ofAll: Feature[]
  ofSome: { places: number[]; features: Feature[] }[]
} {
  const isOfAll = ({ key }: Feature): boolean =>
    clips.every((features) => features.some((each) => each.key === key))
  const own = clips.map((features) => features.filter((each) => !isOfAll(each)))
  const alike = Map.groupBy(own.keys(), (at) => own[at]!.map(({ key }) => key).join())
  return {
    ofAll: clips[0]?.filter(isOfAll) ?? [],
    ofSome: [...alike.values()]
      .map((places) => ({ places, features: own[places[0]!]! }))
      .filter(({ features }) => features.length > 0),
  }
}
