const ONE = '(?:one|1|a single|the same) (?:long(?:er)? )?(?:video|clip|film)'
const VERB = '(?:join|combine|merge|stitch|glue|put|add|stick|tack)'
/** What is there, and not what a film tells */
const THOSE =
  '(?:(?:all|both)(?! of (?:his|her|my|our))|everything|them|these|those|it|(?:the|all|my|our) (?:two|three|four|five|\\d+|clips|videos)|(?:clips?|number) \\d|\\d+ (?:and|&|\\+) \\d)'
const JOINING = [
  `\\b${VERB}\\b[^.!?\\n]*\\b(?:into ${ONE}|(?:on ?to|to|at) the (?:very )?(?:end|start|beginning|back|front) of)`,
  `\\b(?:all|both|them|these|those|two|three|four|five|clips) (?:\\w+ ){0,2}(?:in|into|as) ${ONE}`,
  `\\bone (?:video|clip|film) (?:out of|(?:made )?from) (?:all|both|them|these|those|the (?:two|three|four|five))\\b`,
  // "Add the last one to the long one"
  `\\b(?:add|attach|append)\\b[^.!?\\n]*\\b(?:ones?|clips?|number \\d+|them) (?:on ?to|to|behind) (?:the|that|my) [^.!?\\n]*\\b(?:one|clip|video)\\b`,
  `\\b(?:join|combine|merge|stitch) ${THOSE}(?!\\w)`,
  // "Join the dog and the postcards", but not "combine them in a nice way"
  '\\b(?:join|merge|combine|glue|stitch|splice) (?!us\\b|me\\b|in\\b)[^.!?,;]{2,40}? (?:and|&|\\+|with|to) \\w',
  '\\b(?:glue|stitch|splice) (?:[^.!?,;]{1,40} )?together\\b',
  `\\b(?:compilation|supercut|mash-?up|montage) (?:out )?(?:of|from|with) ${THOSE}(?!\\w)`,
].map((pattern) => new RegExp(pattern, 'i'))

/** "Put the envelope onto the end of it": several moments are to be one clip. */
export const wantsJoining = (text: string): boolean => JOINING.some((pattern) => pattern.test(text))
