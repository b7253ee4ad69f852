import type { Connection, Evidence, Treatment } from '../../core/models/treatments.ts'
import type { Base } from '../app/database.ts'
import { base } from '../app/engine.ts'
import type { Binding } from './allowTreatment.ts'

// Which run of which model produced which revision of a document: an issued report names the model that wrote it, and
// names none where nothing was recorded.

/** The facts of a route, frozen as its operation opens. */
export interface ExecutionSnapshot {
  treatment: Treatment
  binding: Binding
  connection: Pick<Connection, 'id' | 'label' | 'profile' | 'endpoint'>
  requestedModel: string
  evidence: Evidence
}

export interface Execution extends ExecutionSnapshot {
  id: string
  operationId: string
  startedAt: string
  /** One that the end of the process cut short stays "running". */
  outcome: 'running' | 'succeeded' | 'failed' | 'unknown'
  attempts?: number
  resolvedModel?: string
  endedAt?: string
}

interface Attribution {
  provider: string
  model: string
}

type Named = Pick<Execution, 'resolvedModel'>
type Revision = string | number

export function provenanceOf(): Provenance {
  return new Provenance(base())
}

export class Provenance {
  private readonly base: Base

  constructor(database: Base) {
    this.base = database
  }

  start(snapshot: Omit<Execution, 'outcome'>, siteId: string | null): void {
    this.base.transaction(() => {
      this.base.putDoc('execution', snapshot.id, siteId, { ...snapshot, outcome: 'running' })
      this.link(operationIndexId(snapshot.operationId), [snapshot.id], siteId)
    })
  }

  attempted(id: string, extra?: Named): void {
    this.update(id, ({ attempts = 0 }) => ({ ...extra, attempts: attempts + 1 }))
  }

  /** The last closing holds. */
  settle(id: string, outcome: Exclude<Execution['outcome'], 'running'>, extra?: Named): void {
    this.update(id, () => ({ ...extra, outcome, endedAt: new Date().toISOString() }))
  }

  attach(artifactId: string, revision: Revision, operationId: string, siteId: string | null): void {
    const ids =
      this.linked(operationIndexId(operationId)) ??
      this.base
        .listDocs<Execution>('execution')
        .flatMap(({ id, value }) => (value.operationId === operationId ? id : []))
    if (ids.length > 0) this.link(linkId(artifactId, revision), ids, siteId)
  }

  /** The oldest first. */
  of(artifactId: string, revision: Revision): Execution[] {
    return (this.linked(linkId(artifactId, revision)) ?? [])
      .flatMap((id) => this.base.getDoc<Execution>('execution', id) ?? [])
      .sort((a, b) => Date.parse(a.startedAt) - Date.parse(b.startedAt))
  }

  /** The treatment decides: a report is not the work of the model that transcribed its meeting. */
  attribution(artifactId: string, revision: Revision, treatment: Treatment): Attribution | null {
    const last = this.of(artifactId, revision).findLast(
      (one) => one.treatment === treatment && one.outcome === 'succeeded',
    )
    return last ? { provider: last.connection.profile.id, model: last.resolvedModel ?? last.requestedModel } : null
  }

  private update(id: string, change: (execution: Execution) => Partial<Execution>): void {
    const execution = this.base.getDoc<Execution>('execution', id)
    if (!execution) return
    this.base.putDoc('execution', id, this.base.siteOf('execution', id), { ...execution, ...change(execution) })
  }

  private linked(id: string): string[] | undefined {
    return this.base.getDoc<{ executionIds: string[] }>('provenance', id)?.executionIds
  }

  private link(id: string, ids: string[], siteId: string | null): void {
    const executionIds = [...new Set([...(this.linked(id) ?? []), ...ids])]
    this.base.putDoc('provenance', id, siteId, { executionIds })
  }
}

function operationIndexId(operationId: string): string {
  return `operation:${operationId}`
}

/** A later revision inherits nothing. */
function linkId(artifactId: string, revision: Revision): string {
  return `${artifactId}@${revision}`
}
