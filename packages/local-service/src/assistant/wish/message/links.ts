/**
 * Collects web addresses up to the next white space, trailing punctuation included.
 */
export const linksIn = (text: string): string[] => text.match(/https?:\/\/\S+/g) ?? []
