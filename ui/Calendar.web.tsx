export { MonthCalendar as Calendar } from '@/ui/MonthCalendar';
