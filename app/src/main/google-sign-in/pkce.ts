/*
 * Makes the random verifier and state of an attempt, and the S256 challenge.
 */
import { createHash, randomBytes } from 'node:crypto'

const RANDOM_BYTES_LENGTH = 32

/**
 * 32 bytes become 43 URL-safe characters.
 */
const randomText = (): string => randomBytes(RANDOM_BYTES_LENGTH).toString('base64url')

export const createCodeVerifier = randomText

export const createState = randomText

export const codeChallengeOf = (codeVerifier: string): string =>
  createHash('sha256').update(codeVerifier, 'ascii').digest('base64url')
