/** In the order of the training. */
export const PARTS = ['none', 'wanted', 'unwanted', 'count'] as const
export type Part = (typeof PARTS)[number]
export const MANNERS = ['none', 'length', 'other', 'some'] as const
type Manner = (typeof MANNERS)[number]
export const FORMS = ['clips', 'summary', 'teaser', 'edit', 'nothing', 'unsaid'] as const

/** Words that belong together: a topic that is wanted or not, or how many videos are to be made. */
export type Passage = {
  part: 'wanted' | 'unwanted' | 'count'
  text: string
  start: number
  /** How sure it is, from 0 to 1. */
  likelihood: number
  /** How likely it means the opposite: that what seems wanted is to stay out. */
  contrary: number
}

/** How the videos are to be: how long, in what other way, or what only some of them are to show. */
export type Wish = {
  manner: Exclude<Manner, 'none'>
  text: string
  start: number
  likelihood: number
}

export type Understanding = {
  passages: Passage[]
  wishes: Wish[]
  /** Words that may mean something, though probably they don't. */
  hints: string[]
  form: (typeof FORMS)[number]
  formLikelihood: number
  /** How likely it is one clip that is wanted, where it is clips. */
  singleLikelihood: number
  /** How likely a word of the text plays a part: of "dog", that it is a wanted topic. */
  likelihoodOf: (part: Part, isMeant: (word: string) => boolean) => number
  /** How likely a word tells how the videos are to be. */
  mannerLikelihoodOf: (isMeant: (word: string) => boolean) => number
}

/** Of a text without a word that is known */
export const NOTHING: Understanding = {
  passages: [],
  wishes: [],
  hints: [],
  form: 'unsaid',
  formLikelihood: 1,
  singleLikelihood: 0,
  likelihoodOf: (part) => Number(part === 'none'),
  mannerLikelihoodOf: () => 0,
}
