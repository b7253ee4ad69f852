import type { DatabaseSync, SQLInputValue, SQLOutputValue, StatementResultingChanges, StatementSync } from 'node:sqlite'

type Row = Record<string, SQLOutputValue>

/**
 * Statements written as templates, each prepared once: sql.get`SELECT … WHERE id = ${id}`. They end with their database.
 * Those of Node's own tag store don't: they hold the file open, and its write-ahead log stays behind.
 */
export class Statements {
  private readonly db: DatabaseSync
  private readonly prepared = new Map<TemplateStringsArray, StatementSync>()

  constructor(db: DatabaseSync) {
    this.db = db
  }

  get(text: TemplateStringsArray, ...values: SQLInputValue[]): Row | undefined {
    return this.statement(text).get(...values)
  }

  all(text: TemplateStringsArray, ...values: SQLInputValue[]): Row[] {
    return this.statement(text).all(...values)
  }

  run(text: TemplateStringsArray, ...values: SQLInputValue[]): StatementResultingChanges {
    return this.statement(text).run(...values)
  }

  private statement(text: TemplateStringsArray): StatementSync {
    const known = this.prepared.get(text)
    if (known) return known
    const statement = this.db.prepare(text.join('?'))
    this.prepared.set(text, statement)
    return statement
  }
}
