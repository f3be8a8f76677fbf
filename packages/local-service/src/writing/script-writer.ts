import { readFileSync } from 'node:fs'

type ScriptTexts = {
  hooks: string[]
  setup: string
  /** A word between asterisks is the one to stress. */
  points: string[]
  showThing: string
  payoff: string
  cta: string
}

type Beat = { kind: string; text: string; direction?: string; showThing?: string }

type ScriptWish = { idea: string; locale: string; targetWords: number }

const LONGEST_TOPIC_WORDS = 10
const STRESSED = /\*(.+?)\*/

const TEXTS = new Map(
  Object.entries<ScriptTexts>(
    JSON.parse(readFileSync(new URL('../../content/scripts.json', import.meta.url), 'utf8')),
  ),
)

const wordsIn = (beats: Beat[]): number =>
  beats.reduce((sum, { text }) => sum + text.split(/\s+/).length, 0)

function topicOf(paragraph: string): string {
  const [sentence = ''] = paragraph
    .replaceAll('*', '')
    .trim()
    .split(/[.!?](?:\s|$)/)
  return sentence.split(/\s+/).slice(0, LONGEST_TOPIC_WORDS).join(' ') || '…'
}

/** The idea's first paragraph is the topic; any further one asks for a change. */
export function createScriptWriter() {
  let changes = 0

  return ({ idea, locale, targetWords }: ScriptWish) => {
    const texts = TEXTS.get(locale) ?? TEXTS.get('en')!
    const [first = '', change] = idea.split(/\n\s*\n/)
    const version = change === undefined ? 0 : 1 + (changes++ % (texts.hooks.length - 1))
    const hook = texts.hooks[version]!.replace('{topic}', () => topicOf(first))
    const beats: Beat[] = [
      { kind: 'hook', text: hook, direction: 'lean_in' },
      { kind: 'setup', text: texts.setup, showThing: texts.showThing },
      { kind: 'payoff', text: texts.payoff, direction: 'pause' },
      { kind: 'cta', text: texts.cta },
    ]
    for (const place of texts.points.keys()) {
      const text = texts.points[(place + version * 2) % texts.points.length]!
      const point = { kind: 'point', text }
      if (place > 0 && wordsIn(beats) + wordsIn([point]) / 2 > targetWords) break
      beats.splice(-2, 0, point)
    }
    return {
      formatId: 'step_by_step',
      beats: beats.map((beat, index) => ({
        ...beat,
        id: `beat-${index + 1}`,
        text: beat.text.replace(STRESSED, '$1'),
        emphasis: STRESSED.exec(beat.text)?.[1],
      })),
    }
  }
}
