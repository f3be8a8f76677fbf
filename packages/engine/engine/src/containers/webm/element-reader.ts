import type { ByteSource, RangeRuntime } from '../../bytes/index.ts'
import { createPauses } from '../../tasks/index.ts'
import { createByteWindow } from '../byte-window.ts'

export type EbmlNumber = {
  /** With its length marker. */
  marked: number
  /** Without it. */
  value: number
  length: number
  /** All value bits are set, which stands for an unknown size. */
  isUnknown: boolean
}

/** The file ends before an element that has begun, or that a damaged size promises. */
export class WebmEndError extends Error {
  override readonly name = 'WebmEndError'

  constructor(offset: number, size: number) {
    super(`WebM element at ${offset} runs past the file's end (${size} bytes)`)
  }
}

export type Element = {
  id: number
  offset: number
  /** Where the content begins. */
  data: number
  /** Undefined for an unknown size. */
  end: number | undefined
}

export type SizedElement = Element & { end: number }

export const isSized = (element: Element): element is SizedElement => element.end !== undefined

const LONGEST_HEADER_BYTES = 16
const LONGEST_INTEGER_BYTES = 8
const LONGEST_TEXT_BYTES = 1024

/** The leading zeros of the first byte tell it; 9 stands for no number at all. */
const ebmlLengthOf = (first: number): number => Math.clz32(first) - 23

export const readEbmlNumber = (view: DataView, at: number, offset: number): EbmlNumber => {
  const first = view.getUint8(at)
  if (first === 0) throw new Error(`Invalid EBML number at ${offset} in WebM`)
  const length = ebmlLengthOf(first)
  let marked = first
  let value = first & (0xff >> length)
  let isUnknown = value === 0xff >> length
  for (let index = 1; index < length; index += 1) {
    const byte = view.getUint8(at + index)
    marked = marked * 256 + byte
    value = value * 256 + byte
    isUnknown &&= byte === 0xff
  }
  return { marked, value, length, isUnknown }
}

/**
 * Elements of a WebM file, read in order through a window. What lies in the window is given at once:
 * an hour of video has hundreds of thousands of elements, too many for a task each.
 */
export type ElementReader = {
  readonly size: number
  /** Makes these bytes available to `view`; gives nothing to wait for when they are. */
  load(offset: number, length: number): Promise<void> | undefined
  view(offset: number, length: number): DataView
  element(offset: number): Promise<Element>
  /** The same without a wait; undefined when the file has to be read further for it. */
  elementInWindow(offset: number): Element | undefined
  integer(element: SizedElement): Promise<number>
  text(element: SizedElement): Promise<string>
  /** The elements inside one, each with its size; `name` completes the message for one without. */
  children(parent: SizedElement, name: string): AsyncGenerator<SizedElement>
}

export const createElementReader = (
  runtime: RangeRuntime,
  source: ByteSource,
  size: number,
): ElementReader => {
  const window = createByteWindow(runtime, source, size)
  const pauseIfDue = createPauses()

  const pastEnd = (offset: number): Error => new WebmEndError(offset, size)

  const load = (offset: number, length: number): Promise<void> | undefined => {
    if (window.has(offset, length)) return undefined
    const isInFile = offset >= 0 && offset + length <= size
    return isInFile ? window.load(offset, length) : Promise.reject(pastEnd(offset))
  }

  const view = (offset: number, length: number): DataView => {
    const { buffer, byteOffset } = window.view
    return new DataView(buffer, byteOffset + offset - window.start, length)
  }

  const headerBytesAt = (offset: number): number =>
    Math.min(LONGEST_HEADER_BYTES, Math.max(1, size - offset))

  const elementInWindow = (offset: number): Element | undefined => {
    const available = headerBytesAt(offset)
    if (!window.has(offset, available)) return undefined
    const bytes = window.view
    const start = offset - window.start
    const numberAt = (at: number): EbmlNumber => {
      const isWhole = at < available && at + ebmlLengthOf(bytes.getUint8(start + at)) <= available
      if (!isWhole) throw pastEnd(offset)
      return readEbmlNumber(bytes, start + at, offset + at)
    }
    const id = numberAt(0)
    const length = numberAt(id.length)
    const data = offset + id.length + length.length
    return { id: id.marked, offset, data, end: length.isUnknown ? undefined : data + length.value }
  }

  const element = async (offset: number): Promise<Element> => {
    await (load(offset, headerBytesAt(offset)) ?? pauseIfDue())
    return elementInWindow(offset)!
  }

  const contentOf = async (
    { data, end, offset }: SizedElement,
    most: number,
  ): Promise<DataView> => {
    if (end - data > most) {
      throw new Error(`WebM element at ${offset} holds ${end - data} bytes, more than ${most}`)
    }
    await load(data, end - data)
    return view(data, end - data)
  }

  return {
    size,
    load,
    view,
    element,
    elementInWindow,
    async integer(parent) {
      const content = await contentOf(parent, LONGEST_INTEGER_BYTES)
      let value = 0
      for (let at = 0; at < content.byteLength; at += 1) value = value * 256 + content.getUint8(at)
      return value
    },
    async text(parent) {
      const content = await contentOf(parent, LONGEST_TEXT_BYTES)
      return new TextDecoder().decode(content).replace(/\0+$/, '')
    },
    async *children(parent, name) {
      let at = parent.data
      while (at < parent.end) {
        const child = await element(at)
        if (!isSized(child)) throw new Error(`WebM ${name} at ${at} has no size`)
        yield child
        at = child.end
      }
    },
  }
}
