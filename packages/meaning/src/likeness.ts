/** What all of a talk is about tells its stories apart less than what is said of it. */
const SHARE_OF_THEME = 1 / 2
/** How alike any sentence is to any topic, and how far that varies: both are the same in all talks. */
const USUAL = { likeness: 0.14, spread: 0.06 }

/** A plain loop: for an hour of talk it runs a thousand times for each topic. */
function alike(left: Float32Array, right: Float32Array): number {
  let sum = 0
  for (let at = 0; at < left.length; at++) sum += left[at]! * right[at]!
  return sum
}

function meanOf(directions: Float32Array[]): Float32Array {
  const mean = new Float32Array(directions[0]?.length ?? 0)
  for (const direction of directions) {
    for (let at = 0; at < mean.length; at++) mean[at]! += direction[at]!
  }
  const length = Math.hypot(...mean)
  return mean.map((value) => value / length)
}

type Theme = { direction: Float32Array; own: { ofTheme: number; length: number }[] }

function themeOf(talk: Float32Array[]): Theme {
  const direction = meanOf(talk)
  const own = talk.map((sentence) => {
    const ofTheme = alike(sentence, direction)
    return { ofTheme, length: Math.sqrt(1 - (1 - (1 - SHARE_OF_THEME) ** 2) * ofTheme ** 2) }
  })
  return { direction, own }
}

const themes = new WeakMap<Float32Array[], Theme>()

/** How much each sentence of a talk has to do with a topic, in any wordings: below 1 hardly anything. */
export function likenessesOf(talk: Float32Array[], wordings: Float32Array[]): number[] {
  const theme = themes.get(talk) ?? themeOf(talk)
  themes.set(talk, theme)
  const topic = meanOf(wordings)
  const topicOfTheme = alike(topic, theme.direction)
  return talk.map((sentence, at) => {
    const { ofTheme, length } = theme.own[at]!
    const own = (alike(sentence, topic) - SHARE_OF_THEME * ofTheme * topicOfTheme) / length
    return (own - USUAL.likeness) / USUAL.spread
  })
}

/** How sharply the likeliest sentences of a story stand out */
const SHARPNESS = 20

/** A story tells of a topic by its likeliest sentence, and by all. */
export function likenessOfStory(likenesses: number[]): number {
  const own = likenesses.map((likeness) => USUAL.likeness + USUAL.spread * likeness)
  const most = Math.max(...own)
  const sharp = own.reduce((sum, each) => sum + Math.exp(SHARPNESS * (each - most)), 0)
  return most + Math.log(sharp) / SHARPNESS + own.reduce((sum, each) => sum + each, 0) / own.length
}
