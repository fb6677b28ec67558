import { type Stored, Table } from './store';

export type Mail = { to: string; subject: string; text: string; link: string | null };

/** Nothing is sent: tests and the page /api/dev/mail read what would have been. */
export const outbox = new Table<Mail>();

export const sendMail = (to: string, subject: string, text: string, link: string | null = null) =>
  outbox.insert({ to, subject, text, link });

export const mailTo = (address: string): Stored<Mail>[] => outbox.where('to', address);
