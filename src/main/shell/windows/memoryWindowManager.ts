/*
 * Binds the memory page to a window of 760 by 680, run by `AppWindow`.
 */
import { AppWindow } from './appWindow';

const memoryWindowWidth = 760;
const memoryWindowHeight = 680;

export class MemoryWindowManager extends AppWindow {
  constructor() {
    super('memory', { title: 'Pavu Memory', width: memoryWindowWidth, height: memoryWindowHeight });
  }
}
