import { data, type LoaderFunctionArgs } from 'react-router'

import { isDemoId } from '../../account/demos/index.ts'

export function demoShowcaseClientLoader({ params }: LoaderFunctionArgs) {
  const { demoId } = params
  if (!isDemoId(demoId)) throw data(null, { status: 404 })
  return { demoId }
}
