const MOOD =
  /\b(?:fun|funn(?:y|ier|iest)|hilarious|humou?r\p{L}*|jok\p{L}+|emotional|touching|moving|inspir\p{L}+|motivat\p{L}+|serious|sad(?:dest)?|happ(?:y|iest)|cheerful|heart-?warming|warm|romantic|dramatic|boring|dull|embarrass\p{L}+|stupid|viral|cry|laugh\p{L}*|smile|honest|wise|clever|quot\p{L}+|jokey|swear\p{L}*|ridiculous|crazy|weird|silly|strange|absurd|cute|sweet\p{L}*|random)\b/iu

const MOODS = String.raw`funn(?:y|iest)|hilarious|emotional|touching|moving|inspiring|sad(?:dest)?|wis(?:e|est)|weird(?:est)?|craz(?:y|iest)|embarrassing|romantic`
/** "Something funny", "the funniest moments", but not "the funny bit with the goat" */
const MOOD_WANTED = new RegExp(
  String.raw`\b(?:something|anything) (?:\w+ )?(?:${MOODS})\b|\b(?:${MOODS}) (?:bits?|parts?|ones?|moments?|clips?|shorts?|stuff|things?|stor(?:y|ies)|lines?)\b(?! (?:with|about|where|when)\b)`,
  'i',
)
export const moodIn = (text: string): RegExpExecArray | null => MOOD_WANTED.exec(text)

/** Nobody here can judge it. */
export const isMood = (wish: string): boolean => MOOD.test(wish)
