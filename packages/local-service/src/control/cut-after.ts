import { Transform } from 'node:stream'

/** Lets this many bytes through, then breaks off as a lost connection does. */
export function cutAfter(bytes: number): Transform {
  let left = bytes
  return new Transform({
    transform(piece: Buffer, _encoding, done) {
      this.push(piece.subarray(0, left))
      left -= piece.length
      if (left > 0) done()
      // The bytes let through are read before the break reaches the reader.
      else setImmediate(() => done(new Error('The connection was cut')))
    },
  })
}
