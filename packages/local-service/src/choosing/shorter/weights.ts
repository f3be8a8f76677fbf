/** `judged/shorter-stories/learn.ts` has learnt all of these from shortened stories. */
export const NEED_WEIGHTS = {
  any: -2.43,
  isNext: 2.15,
  isNextButOne: 0.84,
  isOpening: 0.44,
  isOpeningNext: 0.96,
  namesPerson: 0.77,
  namesPersonFirst: 0.41,
  namesThing: 0.49,
  namesSeveral: 0.57,
  isPointedAt: 0.6,
  isAnswered: 0.59,
  isLeantOn: 0.35,
  isFragmentOf: 0.14,
  isGoneOnShortly: 0.53,
  known: 0.6,
  shared: 0.4,
  onlyShared: 0.34,
}

export const TELLING_WEIGHTS = {
  any: -0.4,
  words: 4.03,
  isOpening: -0.79,
  place: 0.3,
  missed: 0.74,
  isSpoken: 0.66,
  isAsking: -1.03,
  isHappening: 0.73,
}

/** How much all of this matters beside what an editor would leave out next */
export const [WEIGHT_OF_NEEDS, WEIGHT_OF_TELLING] = [0.4, 0.7]

export const weighed = <Name extends string>(
  signs: Record<Name, number>,
  weights: Record<Name, number>,
): number =>
  Object.entries<number>(signs).reduce((sum, [name, sign]) => sum + sign * weights[name as Name], 0)
