export const PARTIAL_ENDING = '.partial.mp4'

/** Where ffmpeg writes a file that is to appear whole under its own name. */
export const partialPathOf = (output: string): string => `${output}${PARTIAL_ENDING}`
