const NOT_LOST =
  /,? (?:but )?without (?:losing|cutting|dropping)(?: out)?(?= (?:the|that|this|my|his|her|their)\b)/gi

/** "In 10 seconds without losing the dentist" keeps what a reader of single words would take out. */
export const withKeptSaid = (text: string): string => text.replaceAll(NOT_LOST, ', but keep')
