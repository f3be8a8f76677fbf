export type FileHashRequest = { id: number; file: Blob }

/** Any number of progress replies, then exactly one of the others. */
export type FileHashReply =
  | { id: number; hashedFraction: number }
  | { id: number; contentHash: string }
  | { id: number; error: string }
