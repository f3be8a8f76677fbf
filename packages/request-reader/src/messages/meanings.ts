/** What somebody does with a message. This and what follows stand in the order of the training. */
export const ACTS = [
  ...(['change', 'more', 'others', 'tool', 'order', 'go'] as const),
  ...(['price', 'place', 'state', 'ask', 'chat'] as const),
  ...(['summary', 'teaser', 'edit', 'clips'] as const),
]
export type Act = (typeof ACTS)[number]

const LOOKS = [
  'upright',
  'wide',
  'square',
  'fast',
  'professional',
  'tight',
  'slow',
  'back',
] as const
const MENDED = [
  ...(['words', 'captions', 'given', 'title', 'frame'] as const),
  ...(['cut', 'delete', 'join', 'sequence', 'sound'] as const),
]
const ASKED = ['ways', 'again', 'later', 'private', 'best', 'post', 'able', 'half'] as const
const ASKED_TOO = [
  ...(['start', 'files', 'language', 'cheaper', 'paid', 'number'] as const),
  ...(['length', 'wait', 'publish', 'photo', 'why', 'inside'] as const),
]
const ASKED_LAST = ['refund', 'schedule', 'term'] as const
const SAID = ['thanks', 'praise', 'dislike', 'stop', 'wrong'] as const

/** What else a message tells: a shape, a way, or what it is about. */
export const SUBJECTS = [
  ...LOOKS,
  ...MENDED,
  ...ASKED,
  ...(['takes', 'split'] as const),
  ...ASKED_TOO,
  ...SAID,
  // Of a first message: one clip is meant, or nobody can tell which form.
  ...(['single', 'unsaid'] as const),
  ...ASKED_LAST,
]
export type Subject = (typeof SUBJECTS)[number]

/** Of each of these, a message wants one. */
export const CHOICES: Subject[][] = [
  ['upright', 'wide', 'square'],
  ['fast', 'professional'],
  ['tight', 'slow'],
]

/** A question is of some kind, though nobody is sure of it. */
const LIKELIEST = 0.3

/** What each of these is about, with how likely the likeliest kind has to be. */
export const KINDS: { acts: Act[]; kinds: Subject[]; least: number }[] = [
  { acts: ['tool'], kinds: [...MENDED, 'split'], least: 0 },
  {
    acts: ['ask', 'price', 'place', 'state'],
    kinds: [...ASKED, ...ASKED_TOO, ...ASKED_LAST],
    least: LIKELIEST,
  },
  { acts: ['chat'], kinds: [...SAID], least: LIKELIEST },
  { acts: ['change'], kinds: [...MENDED, 'split'], least: LIKELIEST },
]

/** What words count for. */
export const MARKS = [
  ...(['none', 'count', 'further', 'length', 'most', 'least', 'longer', 'shorter'] as const),
  ...(['from', 'leftOut', 'results', 'kept', 'wanted', 'unwanted', 'some', 'other'] as const),
  ...(['each', 'struck'] as const),
]
export type Mark = Exclude<(typeof MARKS)[number], 'none' | 'struck'>
