/** Where this service is reached, as the asking program reached it. */
export type Addresses = {
  service: string
  storage: string
}

const SERVICE_HOST = 'service.localhost'
const STORAGE_HOST = 'storage.localhost'
const LOCAL_HOST_PATTERN = /^((service|storage)\.)?localhost(:\d+)?$|^127\.0\.0\.1(:\d+)?$/

export const NOMINAL_PORT = 47600

/** As the application reaches the service, for addresses that are written into documents. */
export const NOMINAL_ADDRESSES = addressesOf('https', `${SERVICE_HOST}:${NOMINAL_PORT}`)

/** Only names of this computer are answered, so that no website can reach in under its own name. */
export const isLocalHost = (host: string): boolean => LOCAL_HOST_PATTERN.test(host)

export function addressesOf(protocol: 'http' | 'https', host: string): Addresses {
  const [, port = ''] = host.split(':')
  if (!host.includes(SERVICE_HOST) && !host.includes(STORAGE_HOST)) {
    return { service: `${protocol}://${host}`, storage: `${protocol}://${host}` }
  }
  const suffix = port && `:${port}`
  return {
    service: `${protocol}://${SERVICE_HOST}${suffix}`,
    storage: `${protocol}://${STORAGE_HOST}${suffix}`,
  }
}
