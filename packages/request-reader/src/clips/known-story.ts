/** This and what follows stand in the order of the training. */
export const SHAPES = ['upright', 'wide', 'square'] as const
export type Shape = (typeof SHAPES)[number]

/** All shapes that the clips of a story may have together; the first of these holds none. */
export const SHAPE_SETS = Array.from({ length: 2 ** SHAPES.length }, (_, number) =>
  SHAPES.filter((_, at) => Math.floor(number / 2 ** at) % 2 === 1),
)

/** What becomes of the length of a clip, and of what is said in it */
export const EXTENTS = [
  ...(['same', 'shorter', 'longer', 'lasting'] as const),
  ...(['cut', 'planned', 'before'] as const),
]
export type Extent = (typeof EXTENTS)[number]

export type Fate = 'stays' | 'changes'

/** A story that a clip shows, or did, or is planned to, or that nobody has a clip of yet */
export type KnownStory = {
  /** The shapes of its clips that are there, that an open plan leads to (the same as there without one), and of those that went */
  there: Shape[]
  planned: Shape[]
  gone: Shape[]
  /** All that is said in it */
  said: string
  /** What it was asked for */
  topic?: string
  lengthMs?: number
  /** How near what is told there is to each phrase of the messages (`phrasesOf`), as far as that is known */
  nearness?: Record<string, number>
  /** How funny, sad, touching, useful, exciting and inviting it is, as far as that is known */
  kinds?: Float32Array
  /** It came, or was changed, last. */
  isNewest?: boolean
  /** Its clip that is there was cut since, or made longer or shorter. */
  isCut?: boolean
  /** An open plan changes its length, or cuts it. */
  isPlannedCut?: boolean
  /** It is known that its clips stay as they are, or stay in another form. */
  fate?: Fate
}

export const isThere = ({ there }: KnownStory): boolean => there.length > 0

/** Whether no clip has ever shown it, and none is planned to */
export const isNew = ({ there, planned, gone }: KnownStory): boolean =>
  there.length + planned.length + gone.length === 0

/** Whether people can count it among the clips: those that went have no place. */
export const hasPlace = (story: KnownStory): boolean => isThere(story) || story.planned.length > 0
