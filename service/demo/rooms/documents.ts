/*
 * Gives the document pages something to show: two downloads, one a link and one a PDF, and a
 * question that has already been answered. The asker's account must exist, as his id is looked up
 * by username.
 */
import { copyFile } from 'node:fs/promises';
import { join } from 'node:path';
import { insertion } from '../../database/insertion.ts';
import { fetch_value, insert } from '../../database/sql.ts';
import { compact_time, long_time, today } from '../../frame/clock.ts';
import { media_folder } from '../../frame/config.ts';
import type { DemoPart, NewDemo } from '../part.ts';

/**
 * Names the PDF beside this module, its copy in the media folder and the end of its link.
 */
const FORM = 'shop-details-form.pdf';
const ASKER = 'RT1000001';
const THREE_DAYS = 3 * 86_400_000;

async function publish_files({ url, simulators }: NewDemo): Promise<void> {
  // Copied before its row is written, so the link never precedes the file. A copy from an earlier
  // run is overwritten.
  await copyFile(join(import.meta.dirname, FORM), join(media_folder(), FORM));
  const files = [
    {
      file_name: 'The outside world',
      file_link: `${simulators.url}/`,
      sys_type: 'Link',
      remark: 'A page on another server',
    },
    {
      file_name: 'Shop details form',
      file_link: `media/${FORM}`,
      sys_type: 'Retailer',
      remark: 'For a new name or address',
    },
  ];
  for (const file of files)
    await insert(...insertion('downloads', { ...file, web_url: new URL(url).hostname }));
}

async function answer_a_query(): Promise<void> {
  // One moment serves the complaint's id, date and time, so the three agree with each other.
  const then = Date.now() - THREE_DAYS;
  const query = {
    complaint_id: `${compact_time(then)}A1B2C3`,
    date: today(then),
    time: long_time(then),
    user_id: (await fetch_value('SELECT id FROM loginusers WHERE username = ?', [ASKER]))!,
    username: ASKER,
    complaint_type: 'Other',
    complaint_msg: 'Where do I get a certificate for my shop wall?',
    tran_id: '',
    status: 1,
    admin_msg: 'Open More, then Certificate. Download it and have it printed in any photo shop.',
  };
  await insert(...insertion('complaint', query));
}

export const documents_demo: DemoPart = {
  async fill(demo) {
    await publish_files(demo);
    await answer_a_query();
  },
};
