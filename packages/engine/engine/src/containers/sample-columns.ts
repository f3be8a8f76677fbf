/** Facts of encoded samples in decode order while an index is being built, a column for each. */
export type SampleColumns = {
  readonly length: number
  readonly offsets: Float64Array
  readonly sizes: Uint32Array
  /** Presentation times in track units; negative ones occur before an edit shifts them. */
  readonly times: Float64Array
  readonly durations: Uint32Array
  readonly keyframes: Uint8Array
}

export type SampleColumnsBuilder = {
  add(offset: number, size: number, time: number, duration: number, isKeyframe: boolean): void
  readonly length: number
  finish(): SampleColumns
}

/** Days of video or sound. A file that claims more would take all memory before it failed. */
export const MOST_SAMPLES = 10_000_000

const grown = <Column extends Float64Array | Uint32Array | Uint8Array>(
  column: Column,
  capacity: number,
): Column => {
  const larger = new (column.constructor as new (length: number) => Column)(capacity)
  larger.set(column)
  return larger
}

const refuseMore = (): never => {
  throw new Error(`More than ${MOST_SAMPLES} samples in one track`)
}

export const createSampleColumns = (expected: number): SampleColumnsBuilder => {
  if (expected > MOST_SAMPLES) refuseMore()
  let capacity = Math.max(16, expected)
  let length = 0
  let offsets = new Float64Array(capacity)
  let sizes = new Uint32Array(capacity)
  let times = new Float64Array(capacity)
  let durations = new Uint32Array(capacity)
  let keyframes = new Uint8Array(capacity)

  const grow = (): void => {
    if (length >= MOST_SAMPLES) refuseMore()
    capacity *= 2
    offsets = grown(offsets, capacity)
    sizes = grown(sizes, capacity)
    times = grown(times, capacity)
    durations = grown(durations, capacity)
    keyframes = grown(keyframes, capacity)
  }

  return {
    add(offset, size, time, duration, isKeyframe) {
      if (length === capacity) grow()
      offsets[length] = offset
      sizes[length] = size
      times[length] = time
      durations[length] = duration
      keyframes[length] = isKeyframe ? 1 : 0
      length += 1
    },
    get length() {
      return length
    },
    finish: () => ({
      length,
      offsets: offsets.subarray(0, length),
      sizes: sizes.subarray(0, length),
      times: times.subarray(0, length),
      durations: durations.subarray(0, length),
      keyframes: keyframes.subarray(0, length),
    }),
  }
}
