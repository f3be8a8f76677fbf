import { type Word, wordsWithTagsIn } from '../english/grammar.ts'
import { directionOf } from '../english/word-likeness.ts'
import { listed, wordsIn } from '../english/words.ts'

/** Those whom "he" and "she" may mean, with names that are used like most of theirs */
const PERSONS = {
  he: {
    pronouns: listed('he him his himself'),
    nouns:
      listed(`man boy lad bloke guy gentleman husband father dad papa son brother uncle nephew grandfather
      grandpa grandad granddad grandson groom bridegroom boyfriend widower king prince lord mr sir monk priest
      bishop waiter postman policeman fireman fisherman milkman caretaker headmaster landlord`),
    names: ['john', 'michael', 'david', 'peter', 'thomas', 'frank'],
  },
  she: {
    pronouns: listed('she her hers herself'),
    nouns:
      listed(`woman girl lady wife mother mum mom mummy daughter sister aunt auntie niece grandmother grandma
      gran granny nan granddaughter bride girlfriend widow queen princess mrs miss ms madam nun waitress midwife
      landlady headmistress`),
    names: ['mary', 'anna', 'susan', 'helen', 'emma', 'sarah'],
  },
}
/** The grammar doesn't know that these may be persons, nor that animals are spoken of like them. */
const EITHER =
  listed(`kid neighbour cousin owner client patient passenger student dr nurse vet vicar conductor judge baker engineer
  drummer tenor soprano tuner buyer seller ambassador guide coach trainer referee intern trainee volunteer someone
  everybody goose dog cat horse cow goat sheep donkey heron bear parrot mouse`)
/** They begin with a capital letter, too. */
const NO_NAMES =
  listed(`monday tuesday wednesday thursday friday saturday sunday january february march april may
  june july august september october november december christmas easter god english german french italian i`)
/** "In Leeds" */
const BEFORE_PLACES = listed('in at to from near of outside over through towards')
/** Some names are given to both. */
const MOST_APART = 0.05

export type Person = keyof typeof PERSONS

const KINDS = Object.keys(PERSONS) as Person[]

const likenessOf = (one: Float32Array, other: Float32Array): number =>
  one.reduce((sum, value, at) => sum + value * other[at]!, 0)

function personsCalled(name: string): Person[] {
  const own = directionOf(name)
  // Nobody knows how else a rare name is used.
  if (!own) return KINDS
  const likenesses = KINDS.map((kind) =>
    Math.max(...PERSONS[kind].names.map((each) => likenessOf(directionOf(each)!, own))),
  )
  const most = Math.max(...likenesses)
  return KINDS.filter((_, at) => likenesses[at]! >= most - MOST_APART)
}

function personsNamedBy(word: string, isName: boolean, isActor: boolean): Person[] {
  if (EITHER.has(word)) return KINDS
  const kinds = KINDS.filter((kind) => PERSONS[kind].nouns.has(word))
  if (kinds.length > 0 || NO_NAMES.has(word)) return kinds
  if (isActor) return KINDS
  return isName ? personsCalled(word) : []
}

/** "The player", "a bus driver" */
function actorsIn(text: string): string[] {
  const words = wordsWithTagsIn(text)
  const isActor = (word?: Word): boolean =>
    word?.is('Actor') === true && !word.is('Possessive', 'Pronoun') && word.plain !== 'nobody'
  return words.flatMap((word, at) =>
    word.is('Singular') && isActor(word) && !isActor(words[at + 1]) ? word.plain : [],
  )
}

/** Whom a sentence names, and whom it means before it has named them */
export function personsIn(text: string): { named: Set<Person>; meant: Set<Person> } {
  const [named, meant] = [new Set<Person>(), new Set<Person>()]
  const said = wordsIn(text)
  const actors = new Set(actorsIn(text))
  const words = said.map((each) => each.toLowerCase().split(/['’]/)[0]!)
  for (const [at, word] of words.entries()) {
    const kind = KINDS.find((each) => PERSONS[each].pronouns.has(word))
    if (kind && !named.has(kind)) meant.add(kind)
    if (kind) continue
    const isName = at > 0 && /^\p{Lu}/u.test(said[at]!) && !BEFORE_PLACES.has(words[at - 1]!)
    for (const person of personsNamedBy(word, isName, actors.has(word))) named.add(person)
  }
  return { named, meant }
}
