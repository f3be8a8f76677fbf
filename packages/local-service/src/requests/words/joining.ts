const JOINING =
  /\b(?:(?:in|into|as) (?:one|1|a single|the same) (?:video|clip)|(?:the )?same (?:video|clip)(?!s)|on ?to the (?:end|start|beginning) of (?:it|that|this|the)|one after the other|(?:straight|right) after it)\b/i

/** "Put the envelope onto the end of it": several moments are to be one clip. */
export const wantsJoining = (text: string): boolean => JOINING.test(text)
