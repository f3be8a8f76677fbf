const MOOD =
  /\b(?:fun|funn(?:y|ier|iest)|hilarious|humou?r\p{L}*|jok\p{L}+|emotional|touching|moving|inspir\p{L}+|motivat\p{L}+|serious|sad(?:dest)?|happ(?:y|iest)|cheerful|heart-?warming|warm|romantic|dramatic|boring|dull|embarrass\p{L}+|stupid|viral|cry|laugh\p{L}*|smile|honest|wise|clever|quot\p{L}+|jokey|swear\p{L}*|ridiculous|crazy|weird|silly|strange|absurd|cute|sweet\p{L}*|random)\b/iu

/** Nobody here can judge it. */
export const isMood = (wish: string): boolean => MOOD.test(wish)
