/** Of all sorts: how alike a sentence is to these tells how alike it is to anything. */
export const EVERYDAY_WORDS =
  `water table morning road window paper hand friend garden music chair colour week letter street
  bread tree shoe river phone winter kitchen door picture game story bird hat mountain question
  school ball bottle village summer coat train wall fruit clock island number party market glass
  evening horse rain bag floor song cloud town card cup holiday field lamp corner basket machine
  stone box bridge neighbour weather flower book square roof ship film plan ticket bed fish line
  hall blue fast quiet walk jump write carry open wait laugh cook paint build sleep listen travel
  learn wash climb count dance break`.split(/\s+/)
