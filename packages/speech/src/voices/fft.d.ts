declare module 'fft.js' {
  export default class FFT {
    constructor(size: number)
    createComplexArray(): number[]
    /** Fills the first half of the spectrum, and its middle. */
    realTransform(spectrum: number[], samples: ArrayLike<number>): void
    inverseTransform(samples: number[], spectrum: number[]): void
  }
}
