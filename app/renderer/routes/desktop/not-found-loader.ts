import { data } from 'react-router'

export function notFoundClientLoader(): never {
  throw data(null, { status: 404 })
}
