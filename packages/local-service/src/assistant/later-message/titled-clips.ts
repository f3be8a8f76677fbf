import { wordsWithTagsIn } from '../../english/grammar.ts'
import { type Reading, resultsNamed, shapeIn } from '../../requests/index.ts'
import type { PresentPlan } from './present.ts'

/** "One about the cat, square" may be new, and "the others" are called by no title. */
const OTHERWISE =
  /\b(?:about|with|on|where|ones?|others?|rest|all|both|them|they|these|those|it|this|that|each|every\w*)\b/i

/** "The tandem in widescreen": who names a shape and a thing means the clip that is called by it. */
export function withTitledClips(said: Reading, { present, titles }: PresentPlan): Reading {
  const { text, acts, looks, passages } = said
  const isOpen = passages.every(({ mark }) => mark === 'wanted') && !acts.includes('more')
  if (present.state !== 'made' || !looks.aspect || !isOpen || OTHERWISE.test(text)) return said
  const things = wordsWithTagsIn(text).filter(
    (word) => word.is('Noun') && !word.is('Pronoun') && shapeIn(word.text) === undefined,
  )
  const named = things.filter(({ text: word }) => {
    const { length } = resultsNamed(word, titles)
    return length > 0 && length < titles.length
  })
  const [first] = named
  if (!first) return said
  const passage = { mark: 'results', text: named.map((word) => word.text).join(' ') } as const
  const results = { ...passage, start: text.indexOf(first.text), likelihood: 1, contrary: 0 }
  return { ...said, acts: ['change'], passages: [results] }
}
