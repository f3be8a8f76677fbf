/** Ids with their length markers, as they stand in the file. */
export const WEBM_ELEMENT_IDS = {
  segment: 0x18538067,
  info: 0x1549a966,
  timestampScale: 0x2ad7b1,
  tracks: 0x1654ae6b,
  trackEntry: 0xae,
  trackNumber: 0xd7,
  trackType: 0x83,
  codecId: 0x86,
  defaultDuration: 0x23e383,
  cluster: 0x1f43b675,
  timestamp: 0xe7,
  simpleBlock: 0xa3,
  blockGroup: 0xa0,
  block: 0xa1,
  blockDuration: 0x9b,
  referenceBlock: 0xfb,
  blockAdditions: 0x75a1,
  blockMore: 0xa6,
  blockAddId: 0xee,
  blockAdditional: 0xa5,
} as const

const CUES = 0x1c53bb6b
const TAGS = 0x1254c367
const CHAPTERS = 0x1043a770
const ATTACHMENTS = 0x1941a469
const SEEK_HEAD = 0x114d9b74

/** Where one of these begins, a cluster that did not know its size has ended. */
export const SEGMENT_LEVEL_IDS: ReadonlySet<number> = new Set([
  WEBM_ELEMENT_IDS.cluster,
  WEBM_ELEMENT_IDS.info,
  WEBM_ELEMENT_IDS.tracks,
  CUES,
  TAGS,
  CHAPTERS,
  ATTACHMENTS,
  SEEK_HEAD,
])
