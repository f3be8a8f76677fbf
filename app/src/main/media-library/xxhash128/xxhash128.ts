/*
 * Computes XXH3 over input that arrives in pieces, with the stripe loops in WebAssembly and the
 * final mixing in BigInt. An update puts the hash's sums into the shared memory, lets addPiece run
 * the blocks that are surely not the last, and takes the sums out again; digest then adds the kept
 * tail and merges the sums into two halves. Because these steps run without an await, several
 * hashes can be fed in turn. Inputs of up to 240 bytes go to hash-wasm.
 */
import { createXXHash128 } from 'hash-wasm'

import { XXH3_SECRET } from './secret.ts'
import {
  createStripeMachine,
  SECRET_ADDRESS,
  STRIPE_BYTES,
  STRIPES_PER_BLOCK,
  SUMS_ADDRESS,
} from './stripe-module.ts'
import type { StripeMachine } from './stripe-module.ts'

export type XxHash128 = {
  update(bytes: Uint8Array): void
  /** 32 lower-case hexadecimal digits. */
  digest(): Promise<string>
}

const BLOCK_BYTES = STRIPES_PER_BLOCK * STRIPE_BYTES
/** Shorter inputs have formulas of their own. */
const LONGEST_SHORT_INPUT = 240

const PRIME32_1 = 0x9e3779b1n
const PRIME32_2 = 0x85ebca77n
const PRIME32_3 = 0xc2b2ae3dn
const PRIME64_1 = 0x9e3779b185ebca87n
const PRIME64_2 = 0xc2b2ae3d27d4eb4fn
const PRIME64_3 = 0x165667b19e3779f9n
const PRIME64_4 = 0x85ebca77c2b2ae63n
const PRIME64_5 = 0x27d4eb2f165667c5n
const AVALANCHE_FACTOR = 0x165667919e3779f9n

const FIRST_SUMS = new BigUint64Array([
  PRIME32_3,
  PRIME64_1,
  PRIME64_2,
  PRIME64_3,
  PRIME64_4,
  PRIME32_2,
  PRIME64_5,
  PRIME32_1,
])

/**
 * 192 - 64 - 7 = 121, an offset at which no regular stripe starts, as theirs are multiples of 8.
 */
const LAST_STRIPE_SECRET = XXH3_SECRET.length - STRIPE_BYTES - 7
const LOW_HALF_SECRET = 11
const HIGH_HALF_SECRET = XXH3_SECRET.length - STRIPE_BYTES - 11

/** Input is copied here piece by piece; it stays within the processor's cache. */
const INPUT_ADDRESS = 1024
const INPUT_BYTES = 1000 * 1024

type Machine = StripeMachine & { bytes: Uint8Array; sums: BigUint64Array }

let sharedMachine: Machine | undefined

/** All hashes take turns on one: between two calls each keeps its own sums. */
const machineOf = (): Machine => {
  if (sharedMachine) return sharedMachine
  const machine = createStripeMachine()
  const bytes = new Uint8Array(machine.memory)
  bytes.set(XXH3_SECRET, SECRET_ADDRESS)
  const sums = new BigUint64Array(machine.memory, SUMS_ADDRESS, FIRST_SUMS.length)
  sharedMachine = { ...machine, bytes, sums }
  return sharedMachine
}

const to64Bits = (value: bigint): bigint => BigInt.asUintN(64, value)

const mergeSums = (sums: BigUint64Array, secretOffset: number, start: bigint): bigint => {
  let merged = start
  for (let index = 0; index < sums.length; index += 2) {
    const key = secretOffset + index * 8
    const product =
      (sums[index]! ^ XXH3_SECRET.readBigUInt64LE(key)) *
      (sums[index + 1]! ^ XXH3_SECRET.readBigUInt64LE(key + 8))
    merged += to64Bits(product) ^ (product >> 64n)
  }
  // BigInt does not wrap, so one cut after the loop equals a wrapping addition at each step.
  merged = to64Bits(merged)
  merged = to64Bits((merged ^ (merged >> 37n)) * AVALANCHE_FACTOR)
  return merged ^ (merged >> 32n)
}

const hexOf = (value: bigint): string => value.toString(16).padStart(16, '0')

const shortDigestOf = async (bytes: Uint8Array): Promise<string> =>
  (await createXXHash128()).init().update(bytes).digest()

/** The 128-bit XXH3 hash with seed 0, several times as fast as the library's for long inputs. */
export const createXxHash128 = (): XxHash128 => {
  const machine = machineOf()
  const sums = FIRST_SUMS.slice()
  let totalBytes = 0
  // The last block waits for more input: the end of the whole input is treated differently. The
  // stripe before it stays too, since the very last stripe may reach back into it.
  let kept = new Uint8Array()
  let waitingBytes = 0

  const addPiece = (piece: Uint8Array): void => {
    machine.bytes.set(kept, INPUT_ADDRESS)
    machine.bytes.set(piece, INPUT_ADDRESS + kept.length)
    const end = INPUT_ADDRESS + kept.length + piece.length
    const start = end - piece.length - waitingBytes
    // The - 1 holds back a full last block. A first piece of 2048 bytes runs one block, leaves
    // 1024 waiting and keeps 1088; one more byte then runs the second block and leaves 1 waiting.
    const blocks = Math.floor((end - start - 1) / BLOCK_BYTES)
    if (blocks > 0) machine.addBlocks(start, blocks)
    waitingBytes = end - start - blocks * BLOCK_BYTES
    // A copy, because other hashes overwrite this memory. Until the first block has run it holds
    // the whole input, on which the short digest relies.
    kept = machine.bytes.slice(Math.max(end - waitingBytes - STRIPE_BYTES, INPUT_ADDRESS), end)
    totalBytes += piece.length
  }

  const addLastStripes = (): void => {
    machine.bytes.set(kept, INPUT_ADDRESS)
    const end = INPUT_ADDRESS + kept.length
    const start = end - waitingBytes
    // With 1024 bytes waiting, 15 stripes run here and the last follows below; with 1 waiting,
    // none runs here and the last stripe takes 63 bytes from before it.
    const stripes = Math.floor((waitingBytes - 1) / STRIPE_BYTES)
    for (let stripe = 0; stripe < stripes; stripe += 1) {
      machine.addStripe(start + stripe * STRIPE_BYTES, SECRET_ADDRESS + stripe * 8)
    }
    machine.addStripe(end - STRIPE_BYTES, SECRET_ADDRESS + LAST_STRIPE_SECRET)
  }

  return {
    update(bytes) {
      machine.sums.set(sums)
      // Leaves room for the longest kept tail, 1024 + 64 bytes, in front of the piece.
      const pieceBytes = INPUT_BYTES - BLOCK_BYTES - STRIPE_BYTES
      for (let offset = 0; offset < bytes.length; offset += pieceBytes) {
        addPiece(bytes.subarray(offset, offset + pieceBytes))
      }
      sums.set(machine.sums)
    },

    async digest() {
      if (totalBytes <= LONGEST_SHORT_INPUT) return shortDigestOf(kept)
      // Neither sums nor kept changes from here on, so digest can be called again or be followed
      // by more input.
      machine.sums.set(sums)
      addLastStripes()
      const length = BigInt(totalBytes)
      const low = mergeSums(machine.sums, LOW_HALF_SECRET, to64Bits(length * PRIME64_1))
      const high = mergeSums(machine.sums, HIGH_HALF_SECRET, to64Bits(~(length * PRIME64_2)))
      return hexOf(high) + hexOf(low)
    },
  }
}
