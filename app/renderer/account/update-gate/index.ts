export { UpdateGate, type UpdateGateProps } from './update-gate.tsx'
