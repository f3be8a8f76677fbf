const START_CODE = [0, 0, 0, 1]

/** The form in which decoders take streams that carry their parameter sets themselves. */
export const toAnnexB = (units: readonly Uint8Array[]): Uint8Array<ArrayBuffer> => {
  const length = units.reduce((sum, unit) => sum + START_CODE.length + unit.length, 0)
  const bytes = new Uint8Array(length)
  let at = 0
  for (const unit of units) {
    bytes.set(START_CODE, at)
    bytes.set(unit, at + START_CODE.length)
    at += START_CODE.length + unit.length
  }
  return bytes
}
