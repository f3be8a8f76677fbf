/*
 * Tells apart a program that did not start, one that was aborted and one whose output made no
 * sense. runProcess rejects with the first two, and each error names its program.
 */
import { DesktopMediaError } from '../desktop-media-error.ts'

export class ProcessStartError extends DesktopMediaError {
  readonly name = 'ProcessStartError'
  readonly code = 'process-start-failed'
  readonly command: string

  constructor(command: string, cause: Error) {
    super(`Could not start ${command}: ${cause.message}`, { cause })
    this.command = command
  }
}

export class ProcessAbortedError extends DesktopMediaError {
  readonly name = 'ProcessAbortedError'
  readonly code = 'process-aborted'
  readonly command: string

  constructor(command: string) {
    super(`${command} was aborted`)
    this.command = command
  }
}

export class UnexpectedToolOutputError extends DesktopMediaError {
  readonly name = 'UnexpectedToolOutputError'
  readonly code = 'unexpected-tool-output'
  readonly tool: string

  /**
   * The cause is unknown because anything can be thrown in JavaScript, not only an Error.
   */
  constructor(tool: string, cause: unknown) {
    super(`${tool} printed output that could not be read`, { cause })
    this.tool = tool
  }
}
