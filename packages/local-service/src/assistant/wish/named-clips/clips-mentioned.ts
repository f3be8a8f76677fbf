import type { NamedClips } from './clip-names.ts'
import { placesAbout } from './clips-about.ts'
import { tellingIn } from './telling-words.ts'

const CLIP = '(?:one|clip|video|film|story)'
/** "The one about Col", "the clip with the two dogs in it" */
const ABOUT = String.raw`${CLIP} (?:about|with|of|where|on) ([^.!?,;:]+)`
/** "The toilet one" */
const CALLED = String.raw`((?:[\p{L}\d'’-]+ ){1,3}?)${CLIP}\b`
/** "Juno's clip" */
const OWNED = String.raw`([\p{L}-]+)['’]s (?:[\p{L}\d'’-]+ ){0,3}?${CLIP}\b`
const NAME = new RegExp(
  String.raw`\b(?:(?:the|that|my|our) (?:${ABOUT}|${CALLED})|${OWNED})`,
  'giu',
)
/** "The one about Col to my friend Jean": what comes behind tells what is done with it. */
const BEHIND = / (?:to|for|from|so|because|and|but|as|on|in|at|is|was|has)\b.*/i
const THING = /\b(?:the|that) ([\p{L}'’-]+)/giu

/** The single clip that a name means, or else all of it that follows */
function placeOf(names: string[], clips: NamedClips): number[] {
  const places = names.map((name) => placesAbout(name, clips))
  return places.find(({ length }) => length === 1) ?? []
}

/**
 * The clips that a text mentions, the last one last, whatever it says of them: those that it calls clips, or else those of
 * which it names something that no other one tells. Nothing where it mentions none.
 */
export function placesMentioned(text: string, clips: NamedClips): number[] | undefined {
  const names = [...text.matchAll(NAME)]
    .map(([, about = '', called = '', owner = '']) => {
      return [about.replace(BEHIND, ''), about, called, owner]
    })
    .map((each) => each.filter((name) => tellingIn(name).length > 0))
    .filter(({ length }) => length > 0)
  if (names.length > 0) return names.flatMap((each) => placeOf(each, clips))
  const things = [...text.matchAll(THING)].flatMap(([, name]) => placeOf([name!], clips))
  return things.length > 0 ? things : undefined
}
