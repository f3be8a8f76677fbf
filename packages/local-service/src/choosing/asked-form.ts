/** "Cut out all the long pauses", and how else people say it. */
const PAUSELESS =
  /\b(?:remov\w+|cut(?:ting)?(?: out)?|tak\w+ out|delet\w+|trim\w*|los\w+|skip\w*|without|no)\s+(?:(?:all|the|my|any|long|awkward|empty|of|those|these|her|his|their)\s+)*(?:pauses?|silences?|silent (?:bits|parts|moments)|dead air|gaps?)\b/gi

const SUMMARY = /\b(?:summar(?:y|ies|i[sz]e\w*)|recaps?|in a nutshell|key points|main points)\b/i

export const wantsNoPauses = (request: string): boolean => request.search(PAUSELESS) >= 0

export const wantsSummary = (request: string): boolean => SUMMARY.test(request)

/** Their words name nothing that is to be heard. */
export const withoutForms = (request: string): string =>
  request.replace(PAUSELESS, ', ').replace(new RegExp(SUMMARY, 'gi'), ', ')
