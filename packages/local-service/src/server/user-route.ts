import type { Answer } from './answer.ts'
import type { ServiceRequest } from './request.ts'

/** A request whose access token was checked. */
export type UserRequest = ServiceRequest & { userId: string }

export type UserRoute = {
  method: string
  /** Relative to the API's base. */
  path: string
  answer: (request: UserRequest) => Answer | Promise<Answer>
}

export const userRoute = (
  method: string,
  path: string,
  answer: UserRoute['answer'],
): UserRoute => ({ method, path, answer })
