/*
 * Saves a model connection that was typed by hand and turns the outcome into a toast; apart from
 * that, it tries the configured model with one call. A save first asks the bridge whether the
 * model is missing. If it is, nothing is sent to `setSettings`, and a change of the same shape as
 * a refusal is made up instead, so that both are announced in one place. Refusal codes are then
 * matched to sentences, with a general wording for the rest.
 */
import { type FailureCode, forCode } from '../../core/failureCodes.ts'
import { keyIn } from '../../core/models/readPastedKey.ts'
import type { ModelChange, ModelRecord } from '../../core/settings.ts'
import { guideTexts } from '../../locales/guides.ts'
import type { Bridge } from '../../bridge/operations.ts'
import { bridge } from '../store/bridge.ts'
import { plainSentence, reasonWithCode } from '../store/explainFailure.ts'
import { currentLanguage, t } from '../store/interfaceLanguage.ts'
import { modelIdentity, noteModelCall } from '../store/models/modelStatus.ts'
import { setSettings } from '../store/settings/saveSettings.ts'
import { getState } from '../store/state.ts'
import { toast } from '../store/showNotices.ts'
import { modelReason } from '../store/models/explainModelFailure.ts'
import { announceProposed, connectionFor } from './proposeConnection.ts'
import { guideFailureText } from './guideText.ts'

/** Saves and proposes a connection, and says what came of it. Answers whether it was saved. */
export async function saveManual(draft: ModelRecord, typedKey: string): Promise<boolean> {
  const audioModel = draft.audioModel?.trim()
  const model = {
    kind: draft.kind,
    endpoint: draft.endpoint.trim(),
    model: draft.model.trim(),
    // An empty name takes the audio model away; none leaves the saved one as it is.
    ...(audioModel !== undefined && { audioModel }),
  }
  // An empty key would remove the connection; none leaves the stored key as it is.
  const key = keyIn(typedKey) || undefined
  // The lookup goes by the id that kind and endpoint give together, so the connection found before
  // and after the save can be the same one with another address.
  const before = connectionFor(getState().settings, model)
  try {
    const missing = await bridge().missingModel(model, key)
    // The missing name travels behind the colon, and `modelSaveRefusal` reads it back from there.
    const change = missing ? { ok: false, error: `modele_introuvable:${missing}` } : await setSettings({ model }, key)
    const after = connectionFor(getState().settings, model)
    const saved = [
      ...(key ? [t('settings.toast.savedKeyDetail')] : []),
      ...(before && after && before.endpoint !== after.endpoint ? [t('settings.toast.savedAddressDetail')] : []),
    ]
    announce(change, model, saved)
    // No change record counts as saved, just as `announce` treats it. Otherwise the record must
    // hold a model, even if it carries an error as well.
    return !change || change.model !== undefined
  } catch (error) {
    // A rejected `missingModel` ends here too, before any save was tried.
    toast(t('settings.toast.modelRefused'), plainSentence(error) ?? plainSentence('connexion_non_enregistree'))
    return false
  }
}

/** `saved` says what was kept beside the model's name. */
function announce(change: ModelChange | undefined, typed: ModelRecord, saved: string[]): void {
  if (!change) return toast(t('settings.toast.saved'), saved.join(' ') || undefined, 'ok')
  // Proposed treatments are announced before the error is looked at. What passes the next two
  // checks has a model, but proposes nothing.
  if (change.proposed?.length) return announceProposed()
  const refusal = modelSaveRefusal(change.error, typed)
  if (!change.model) return toast(t('settings.toast.modelRefused'), refusal)
  const detail = change.error === 'aucun_traitement_modifie' ? t('settings.toast.modelUnchangedDetail') : refusal
  toast(t('settings.toast.modelUnchanged'), [...saved, detail].join(' '))
}

function modelSaveRefusal(code: string | undefined, { kind, model }: ModelRecord): string {
  if (!code) return t('settings.unexpectedAnswer')
  // A code `modele_introuvable:abc` gives `abc`; one with nothing behind a colon falls back on the
  // typed model name.
  const name = /:(.+)/.exec(code)?.[1] ?? model
  const explained = guideFailureText(code, kind, guideTexts[currentLanguage()])
  const sentences: Partial<Record<FailureCode, string>> = {
    modele_non_pris_en_charge: t('settings.toast.modelUnsupportedDetail', { name }),
    modele_introuvable: t('settings.toast.modelMissingDetail', { name }),
    identite_immuable: explained,
    cle_absente: explained,
    cle_illisible: explained,
    point_de_terminaison_invalide: t('settings.toast.modelBadEndpoint'),
    point_de_terminaison_non_chiffre: t('settings.toast.modelInsecure'),
    coffre_indisponible: t('settings.toast.modelNoVault'),
    model_not_configured: t('settings.toast.modelUnnamed'),
    fournisseur_inconnu: t('settings.toast.modelBadKey'),
  }
  return forCode(sentences, code) ?? reasonWithCode(code)
}

/** One short call to the model that reviews the worksheets. */
export async function testManual(api: Bridge): Promise<void> {
  if (!api.native) return toast(t('settings.native.title'), t('settings.native.test'))
  // Taken before the call, so that the result is noted for the model that was configured when the
  // test began, even if the settings change meanwhile.
  const identity = modelIdentity(getState().settings.model)
  // The default gives the toast and the noted reason something to say when a failed answer names
  // no error.
  const { ok, id, ms, error = t('settings.unexpectedAnswer') } = await api.testModel()
  if (ok) toast(t('settings.toast.modelReachable'), `${id} · ${ms} ms`, 'ok')
  else toast(t('settings.toast.modelUnreachable'), `${id} · ${reasonWithCode(error)}`)
  noteModelCall(ok, ok ? undefined : modelReason(error), identity)
}
