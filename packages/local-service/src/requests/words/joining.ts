const ONE = '(?:one|1|a single|the same) (?:long(?:er)? )?(?:video|clip|film)'
const JOINING = [
  `\\b(?:join|combine|merge|stitch|put|add|stick)\\b[^.!?\\n]*\\b(?:into ${ONE}|onto the (?:end|start|beginning) of)`,
  `\\b(?:all|both|them|these|those|two|three|four|five|clips) (?:\\w+ ){0,2}(?:in|into|as) ${ONE}`,
  `\\bone (?:video|clip|film) (?:out of|(?:made )?from) (?:all|both|them|these|those|the (?:two|three|four|five))\\b`,
].map((pattern) => new RegExp(pattern, 'i'))

/** "Put the envelope onto the end of it": several moments are to be one clip. */
export const wantsJoining = (text: string): boolean => JOINING.some((pattern) => pattern.test(text))
