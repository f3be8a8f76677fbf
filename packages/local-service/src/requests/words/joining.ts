const JOINING =
  /\b(?:join|combine|merge|stitch|put|add|stick)\b[^.!?\n]*\b(?:into (?:one|1|a single|the same) (?:video|clip)|onto the (?:end|start|beginning) of|together (?:in|into|as) (?:one|1|a single))\b/i

/** "Put the envelope onto the end of it": several moments are to be one clip. */
export const wantsJoining = (text: string): boolean => JOINING.test(text)
