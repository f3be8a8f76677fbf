/*
 * Joins the policy tables into the one map in which owners and delegated fields find their
 * entries. Entries with the same key merge in this order: a later table wins a payload or a member
 * of the same name, while the source notes are joined.
 */
import { lottieDocument } from '../records/lottie-json.ts'
import { effectPolicies } from './effect-policies.ts'
import { mediaSettingsPolicies } from './media-policies.ts'
import {
  clipGeometryPolicies,
  maskAndShapePolicies,
  referencePolicies,
} from './picture-policies.ts'
import { mergePolicyTables, payloads } from './source-policy.ts'
import { captionPolicies, textPolicies } from './text-policies.ts'

export const sourcePolicyRegistry = mergePolicyTables([
  clipGeometryPolicies,
  mediaSettingsPolicies,
  textPolicies,
  effectPolicies,
  captionPolicies,
  maskAndShapePolicies,
  referencePolicies,
  payloads('A Lottie document stored inline', { 'G.media.data': lottieDocument }),
])
