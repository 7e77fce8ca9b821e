/*
 * Lists the instructions that managers gave to four employees, as plain data with every time
 * relative to the platform's start. Hours already past are counted backwards and the due time
 * forwards, so the same plans fit whatever moment the platform starts. The entries are grouped by
 * employee, and the latest-first order holds within each group, not across the whole list. Seven
 * settled tasks are generated from their titles alone, which gives the first employee a long
 * history.
 */
import { type WorkTaskStatus } from "@tarvo/domain/people/work-tasks";

/** A manager's instruction, told in hours from the platform's start. */
export interface TaskPlan {
  /**
   * The employee's number, one of the four constants below, not a name.
   */
  employee: string;
  title: string;
  detail?: string;
  /**
   * Left out in several plans, such as the newest one of each employee.
   */
  status?: WorkTaskStatus;
  /**
   * Counts back from the start. The generated tasks begin at 96 and go back a day each: index 3
   * gives 96 + 24 × 3 = 168, and index 6 gives 240.
   */
  givenHoursAgo: number;
  /**
   * Counts forward from the start, not from when the task was given: givenHoursAgo 26 with
   * dueInHours 6 leaves 32 hours for the work.
   */
  dueInHours?: number;
  /** The task's steps; one that is done begins with a tick. */
  steps?: string[];
  /** Summary of the meeting in which it was agreed. */
  meeting?: string;
  /**
   * Written oldest first, so hoursAgo falls down the list. Each message here is younger than its
   * task, as 25 is against a task given 26 hours ago.
   */
  messages?: { by: "manager" | "employee"; hoursAgo: number; text: string }[];
}

/**
 * The first three numbers are the drivers in the trip plans, so their tasks and trips belong to
 * the same people.
 */
const [salem, imran, trial, fahad] = ["E1001", "E1002", "E1003", "E1004"];

/** The managers' instructions, the latest first. */
export const taskPlans: readonly TaskPlan[] = [
  {
    employee: fahad,
    title: "توزيع قائمة أسعار الكابلات الجديدة",
    detail: "تسليم القائمة لثلاثة عملاء باليد، مع شرح أن السعر القديم يسري حتى نهاية الأسبوع فقط.",
    givenHoursAgo: 2,
    dueInHours: 30,
    steps: ["كهرباء الشمال، الملقا", "محلات ركن العدة، المونسية", "مؤسسة بيت المفتاح، المونسية"],
    meeting: "اجتماع المبيعات الأسبوعي: ارتفع سعر النحاس، وتُحدَّث أسعار الكابلات من الأحد القادم.",
  },
  {
    employee: fahad,
    title: "تحصيل الدفعة المتأخرة من ورشة النجم للسباكة",
    detail: "سند قبض بمبلغ 8,450 ريالًا، أو موعد سداد مكتوب من صاحب الورشة.",
    status: "received",
    givenHoursAgo: 26,
    dueInHours: 6,
    steps: ["✓ مطابقة كشف الحساب مع المحاسب", "زيارة الورشة", "تسليم السند للفرع"],
    messages: [
      { by: "employee", hoursAgo: 25, text: "اتصلت به أمس ولم يرد." },
      { by: "manager", hoursAgo: 24, text: "مرّ عليه قبل الظهر، يكون في الورشة حتى الواحدة." },
      { by: "employee", hoursAgo: 22, text: "تمام. هل أقبل نصف المبلغ الآن والباقي آخر الشهر؟" },
      { by: "manager", hoursAgo: 21, text: "نعم، بشرط أن يوقّع على موعد الباقي." },
      { by: "employee", hoursAgo: 4, text: "الكشف مطابق، سأزوره اليوم." },
    ],
  },
  {
    employee: fahad,
    title: "Photograph the competitor's tap display in Al Malqa",
    detail: "Three photos with readable prices, sent to the purchasing group.",
    status: "done",
    givenHoursAgo: 50,
    steps: ["✓ Take the photos", "✓ Write down the brands"],
    messages: [
      { by: "employee", hoursAgo: 20, text: "Sent to the group. Their mixers are 6 riyals below ours." },
    ],
  },
  {
    employee: fahad,
    title: "تحديث أرقام جوال المستلمين لدى مدارس واحة العلم",
    givenHoursAgo: 71,
  },
  ...[
    "إرجاع عينات البلاط إلى المعرض",
    "مراجعة العملاء الذين لم يشتروا منذ ثلاثة أشهر",
    "تجهيز عرض سعر سخانات لشركة أفق الواحة",
    "حضور تدريب السلامة في المستودع",
    "تسليم تقرير زيارات الأسبوع الماضي",
    "استلام كتالوجات القواطع من المورّد",
    "تأكيد عنوان شركة خطوط العمران على الخريطة",
  ].map((title, index): TaskPlan => ({
    employee: fahad,
    title,
    status: index === 3 ? "cancelled" : "verified",
    givenHoursAgo: 96 + 24 * index,
  })),
  {
    employee: salem,
    title: "فحص إطارات الشاحنة 1 قبل رحلة الغد",
    detail: "ضغط الإطارات الستة مسجل في ورقة الفحص، والإطار الاحتياطي في مكانه.",
    givenHoursAgo: 3,
    dueInHours: 20,
    steps: ["قياس الضغط", "فحص الإطار الاحتياطي", "تسليم ورقة الفحص"],
  },
  {
    employee: salem,
    title: "إعادة خمس منصات خشبية من موقع الرمال",
    status: "received",
    givenHoursAgo: 28,
    dueInHours: 8,
    messages: [{ by: "manager", hoursAgo: 27, text: "الحارس عند البوابة 3 يعرف مكانها." }],
  },
  {
    employee: imran,
    title: "Renew the vehicle inspection of truck 2",
    detail: "The new inspection sheet is in the truck, a copy is at the branch.",
    givenHoursAgo: 5,
    dueInHours: 72,
    steps: ["Book the appointment", "Take the truck there", "Hand in the copy"],
  },
  { employee: trial, title: "تجربة التطبيق وكتابة ملاحظتين", givenHoursAgo: 1 },
];
