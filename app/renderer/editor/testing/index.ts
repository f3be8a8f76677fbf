export { OverHost } from './over-host.tsx'
export { createTestHost, type TestHost, type TestHostOptions } from './test-host.ts'
export { pointerOver } from './pointer-over.ts'
