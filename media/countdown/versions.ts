// The countdown tasks in the library. The version on the screens stays there after its task was saved anew or
// deleted, so that they can still read its files.
import { type LiveState, uncovered } from '../../common/frames/live-state.ts'
import type { CountdownFrame, CountdownTask } from '../../common/frames/media.ts'
import { t } from '../../common/i18n.ts'
import { type AssetReference, storage } from '../../common/storage.ts'

/** A file that the operator has just chosen, or its reference in the library. */
export type Attachment = Blob | AssetReference
export type StoredTask = CountdownTask<Attachment>

type Version = Pick<CountdownFrame, 'id' | 'revision'>

const space = 'countdowns'
const taskPrefix = 'task:'
const onAirKey = 'on-air'
/** Films and music are large: whoever needs one reads it by itself. */
const withoutFiles = { files: false }

const taskKey = (id: string): string => taskPrefix + id

export const isSameVersion = (first: Version | undefined, second: Version | undefined): boolean =>
  first?.id === second?.id && first?.revision === second?.revision

/** The newest first. */
export async function readTasks(): Promise<StoredTask[]> {
  const tasks = (await storage.all(space, taskPrefix, withoutFiles)) as StoredTask[]
  return tasks.sort((first, second) => second.updated - first.updated)
}

export async function readVersion(version: Version): Promise<StoredTask | undefined> {
  for (const key of [taskKey(version.id), onAirKey]) {
    const task = (await storage.get(space, key, withoutFiles)) as StoredTask | undefined
    if (isSameVersion(task, version)) return task
  }
  return undefined
}

/** The version of a task that a frame shows, with its files. */
export async function getVersion(version: Version): Promise<CountdownTask | undefined> {
  return (await storage.files(await readVersion(version))) as CountdownTask | undefined
}

export async function readAttachment(attachment: Attachment | undefined): Promise<Blob | undefined> {
  return (await storage.files(attachment)) as Blob | undefined
}

/** Stores a task in the place of its `previous` version; without a task that one is deleted. */
export async function writeTask(
  task: StoredTask | undefined,
  previous: StoredTask | undefined,
  live: LiveState | undefined,
): Promise<void> {
  const id = task?.id ?? previous?.id
  if (id === undefined) return
  await storage.write(async access => {
    const stored = (await access.get(space, taskKey(id), withoutFiles)) as StoredTask | undefined
    if (stored?.revision !== previous?.revision) throw new Error(t('任务已在别处更新，请关闭窗口后重新选择。'))
    // What a blackout covers comes back.
    const shown = uncovered(live)
    if (stored && shown?.kind === 'countdown' && isSameVersion(stored, shown)) access.put(space, onAirKey, stored)
    if (task) access.put(space, taskKey(id), task)
    else access.delete(space, taskKey(id))
  })
}

/** The screens read the files of this version, whatever becomes of the task. `listLost` brings back a deleted one. */
export async function keepOnAir(task: StoredTask, { listLost = false } = {}): Promise<void> {
  await storage.write(async access => {
    const key = taskKey(task.id)
    if (listLost && (await access.get(space, key, withoutFiles)) === undefined) access.put(space, key, task)
    access.put(space, onAirKey, task)
  })
}
