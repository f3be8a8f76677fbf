import type { KnownStory, Outcome, Shape, StoryAfter } from '@kavrix/request-reader'

import { type Clip, isUntold, plannedShapesOf, type Story } from '../there/stories-known.ts'
import type { NamedThere } from './named-there.ts'

/** A clip that is there or planned, in the shape that it has and those that it is to get */
type Member = { id: string; there: Shape[]; planned: Shape[] }

const membersOf = ({ clips, former, planned }: Story): Member[] =>
  [...Map.groupBy(planned, ({ id }) => id)].map(([id, own]) => {
    const shapesIn = (all: Clip[]): Shape[] =>
      all.flatMap(({ projectId, shape }) => (projectId === id ? shape : []))
    // What comes back has the shape that it had.
    const [shape] = shapesIn([...clips, ...former])
    const shapes = own.flatMap((each) => plannedShapesOf(each, shape))
    return { id, there: shapesIn(clips), planned: shapes }
  })

/** Those of which only a network can tell what a message makes of them */
const openOf = (members: Member[], { meant, sure, staying }: NamedThere): Member[] =>
  members.filter(({ id }) => !staying.includes(id) && !sure.has(id) && (meant?.has(id) ?? true))

/** What is known of each story, of whose clips only those count that are left open */
export const withFates = (known: KnownStory[], stories: Story[], named: NamedThere): KnownStory[] =>
  known.map((each, at) => {
    const members = membersOf(stories[at]!)
    if (members.length === 0)
      return named.isAll && isUntold(stories[at]!) ? { ...each, fate: 'stays' } : each
    const open = openOf(members, named)
    if (open.length === 0) return { ...each, fate: 'stays' }
    const fate = named.meant?.get(open[0]!.id)
    if (open.length === members.length) return { ...each, fate }
    const planned = [...new Set(open.flatMap((member) => member.planned))]
    return { ...each, there: open.flatMap(({ there }) => there), planned, fate }
  })

/** With the clips of each story that nothing leaves open: as they are or are planned, or as a message surely wants them */
export const withNamed = (after: Outcome, stories: Story[], named: NamedThere): Outcome => ({
  added: named.isAll ? 0 : after.added,
  stories: after.stories.map((story, at): StoryAfter => {
    const members = membersOf(stories[at]!)
    if (members.length === 0) return story
    const open = openOf(members, named)
    const left = members.filter((each) => !open.includes(each))
    const versions = open.flatMap(({ id }) => named.further?.get(id) ?? [])
    const further = versions.flatMap(({ shape }) => (story.shapes.includes(shape) ? [] : shape))
    const ofOpen = open.length > 0 ? story.shapes : []
    const shapes = left.flatMap(({ id, there, planned }) => {
      const change = named.sure.get(id)
      if (change?.isOut) return []
      if (change?.shape) return change.shape
      const isBack = named.staying.includes(id) || (change && planned.length === 0)
      return isBack && there.length > 0 ? there : planned
    })
    const extent = left.flatMap(({ id }) => named.sure.get(id)?.extent ?? [])[0]
    // What the old ones have says nothing of the length of a further one.
    const ofFurther = versions[0]?.extent ?? (further.length > 0 ? 'same' : undefined)
    const isPlanned =
      stories[at]!.known.isPlannedCut && left.some(({ id }) => !named.staying.includes(id))
    return {
      shapes: [...new Set([...ofOpen, ...further, ...shapes])],
      extent:
        ofFurther ?? extent ?? (open.length > 0 ? story.extent : isPlanned ? 'planned' : 'same'),
    }
  }),
})
