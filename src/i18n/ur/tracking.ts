import { type tracking as en } from "../en/tracking";

export const tracking: Record<keyof typeof en, string> = {
  "driver.battery.why": "شروع کرنے سے پہلے بیٹری سیٹنگز چیک کریں",
  "driver.battery.ios": "لوکیشن کی اجازت دیں: ہمیشہ (Always)",
  "driver.battery.afterInterruption": "یہ ٹھیک کریں، پھر «شیئرنگ دوبارہ شروع کریں» دبائیں۔",
  "driver.battery.open": "بیٹری سیٹنگز کھولیں",
  "driver.battery.manual": "نہیں کھلا · فون کی سیٹنگز خود کھولیں",
  "driver.battery.xiaomi":
    "سیٹنگز › «Background autostart» تلاش کریں › ترفو کو اجازت دیں\nترفو کی ایپ انفو › بیٹری سیور › کوئی پابندی نہیں (No restrictions)",
  "driver.battery.oppo":
    "ترفو کی ایپ انفو › بیٹری کا استعمال (Battery usage)\nبیک گراؤنڈ میں چلنے اور خود شروع ہونے (Auto launch) کی اجازت دیں",
  "driver.battery.vivo":
    "سیٹنگز › «Autostart» تلاش کریں › ترفو کو اجازت دیں\nبیٹری › بیک گراؤنڈ میں بیٹری استعمال کرنے کی اجازت دیں",
  "driver.battery.huawei":
    "بیٹری › ایپ لانچ (App launch) › ترفو\nخود سیٹ کریں (Manage manually) › یہ سب آن کریں: Auto-launch, Secondary launch, Run in background",
  "driver.battery.samsung":
    "بیٹری › بیک گراؤنڈ استعمال کی حد (Background usage limits)\nترفو کو Sleeping اور Deep sleeping ایپس سے ہٹائیں\nترفو کو Never sleeping ایپس میں شامل کریں",
  "driver.battery.motorola":
    "ترفو کی ایپ انفو › بیٹری\nبیک گراؤنڈ میں استعمال کی اجازت › کوئی حد نہیں (Unrestricted)\nسیٹنگز › بیٹری › بیٹری سیور: بند (یہ آن ہو تو اسکرین بند ہوتے ہی لوکیشن رک جاتی ہے)",
  "driver.battery.tecno":
    "\u200fPhone Master › آٹو اسٹارٹ (Auto-start) › ترفو کو اجازت دیں\nترفو کی ایپ انفو › بیٹری › کوئی حد نہیں (Unrestricted)",
  "driver.battery.other": "فون کی سیٹنگز › ایپس › ترفو\nبیٹری › بیک گراؤنڈ میں استعمال کی اجازت دیں",
  "driver.health.title": "ٹریکنگ کی حالت",
  "driver.health.sampling": "لوکیشن لینا: {mode}",
  "driver.health.sampling.trip": "ٹرپ · GPS ہر سیکنڈ",
  "driver.health.sampling.moving": "چل رہا ہے · GPS ہر 5 سیکنڈ، لوکیشن ہر 15 سیکنڈ",
  "driver.health.sampling.parked": "کھڑا ہے · GPS ہر 30 سیکنڈ، لوکیشن ہر منٹ",
  "driver.health.sampling.unknown": "تصدیق نہیں ہوئی",
  "driver.health.sampling.off": "بند",
  "driver.health.lastFix": "آخری لوکیشن: {age}",
  "driver.health.age.none": "ابھی کوئی نہیں",
  "driver.health.age.seconds": "{n} سیکنڈ پہلے",
  "driver.health.age.minutes": "{n} منٹ پہلے",
  "driver.health.queued": "بھیجنا باقی: {count} لوکیشن",
  "driver.health.battery": "بیٹری آپٹیمائزیشن: {state}",
  "driver.health.battery.exempt": "ترفو پر لاگو نہیں",
  "driver.health.battery.standard": "عام (ترفو پر بھی لاگو)",
  "driver.health.battery.restricted": "فون بیک گراؤنڈ میں چلنے سے روک رہا ہے",
  "driver.health.battery.unknown": "معلوم نہیں",
  "driver.health.powerSave": "بیٹری سیور آن ہے · لوکیشن دیر سے جا سکتی ہے",
  "driver.health.saverBlocks": "بیٹری سیور آن ہے · اسکرین بند ہو تو لوکیشن رک جاتی ہے",
  "driver.blocker.title": "ٹریکنگ رک جائے گی",
  "driver.blocker.battery_saver_location":
    "اسکرین بند ہوتے ہی بیٹری سیور لوکیشن بند کر دیتا ہے۔ فون جیب میں ہو تو ترفو آپ کی لوکیشن شیئر نہیں کر سکتا۔",
  "driver.blocker.background_restricted":
    "یہ فون ترفو کو بیک گراؤنڈ میں چلنے سے روکتا ہے، اس لیے شیئرنگ بند ہو جائے گی۔",
  "driver.blocker.fix.battery_saver_location":
    "بیٹری سیور بند کریں: سیٹنگز › بیٹری › بیٹری سیور › بیٹری سیور استعمال کریں: بند۔ اس کا شیڈول بھی بند کریں۔",
  "driver.blocker.fix.background_restricted":
    "ترفو کی ایپ انفو › بیٹری › بیک گراؤنڈ میں استعمال کی اجازت › کوئی حد نہیں (Unrestricted)",
  "driver.blocker.open.battery_saver_location": "بیٹری سیور کھولیں",
  "driver.blocker.open.background_restricted": "ترفو کی بیٹری سیٹنگز کھولیں",
  "driver.blocker.throttle": "اسکرین بند ہو تو فون ہر 30 منٹ میں ایک لوکیشن بھیجتا ہے۔",
  "driver.blocker.screen.why":
    "فون چارج پر ہو تو ترفو اسکرین کو ہلکی روشنی پر آن رکھ سکتا ہے، تاکہ اس ٹرپ میں لوکیشن چلتی رہے۔ اسکرین GPS سے زیادہ بیٹری لیتی ہے، اس لیے چارجر لگا رہنا چاہیے۔",
  "driver.blocker.screen.hold": "چارجنگ میں اسکرین آن رکھیں",
  "driver.blocker.screen.release": "اسکرین بند ہونے دیں",
  "driver.blocker.screen.held": "جب تک ترفو کھلا ہے، اسکرین آن رہے گی",
  "driver.blocker.later": "ابھی نہیں · 10 منٹ بعد یاد دلائیں",
  "driver.diagnostics.notice":
    "ممکنہ حادثے کے بعد یا ٹریکنگ رک جانے پر ترفو خود ایپ کی رپورٹ تیار کرتا ہے۔ آپ خود بھی رپورٹ بھیج سکتے ہیں۔ اس میں ایپ کا ورژن، فون کے ماڈل کی قسم، سسٹم کا ورژن، ٹریکنگ کی تبدیلیاں، حالیہ ایرر کوڈ اور یہ لکھا ہوتا ہے کہ کتنی لوکیشن محفوظ ہوئیں اور کتنی بھیجی گئیں۔ اس میں یہ نہیں ہوتا کہ آپ کہاں تھے۔ ترفو رپورٹ 7 دن رکھتا ہے اور اپنے آڈٹ لاگ میں لکھتا ہے کہ رپورٹ کس نے بھیجی۔ ڈسپیچ اور اجازت والے مینیجر آپ کی موجودہ ڈیوٹی میں ٹریکنگ رکنے کی وارننگ دیکھ سکتے ہیں۔",
  "driver.diagnostics.send": "ایپ کی رپورٹ بھیجیں",
  "driver.diagnostics.queued": "رپورٹ محفوظ ہے · بھیج دی جائے گی",
  "driver.diagnostics.failed": "رپورٹ محفوظ نہیں ہوئی · دوبارہ کوشش کریں",
  "driver.diagnostics.line": "ایپ کی رپورٹ آن ہے",
  "driver.recovery.location_disabled": "لوکیشن بند ہے",
  "driver.recovery.approximate_location": "درست لوکیشن (Precise) بند ہے",
  "driver.recovery.permission_lost": "لوکیشن کی اجازت دیں: ہر وقت (Allow all the time)",
  "driver.recovery.notification_denied": "نوٹیفکیشن بند ہیں",
  "driver.recovery.foreground_notice_missing": "شیئرنگ کا نوٹیفکیشن نظر نہیں آ رہا",
  "driver.recovery.rebooted": "فون ری اسٹارٹ ہوا ہے",
  "driver.recovery.service_stopped": "لوکیشن سروس رک گئی",
  "driver.recovery.location_stale": "نئی لوکیشن نہیں آ رہی",
  "driver.recovery.background_restricted": "بیٹری سیٹنگز شیئرنگ روک سکتی ہیں",
  "driver.recovery.unknown": "شیئرنگ رک گئی · وجہ معلوم نہیں",
  "driver.recovery.watchdog": "شیئرنگ آن ہے · خودکار چیک نہیں ہو رہا",
  "driver.recovery.action.watchdog": "دوبارہ چیک کریں",
  "driver.recovery.action.app": "ترفو کی سیٹنگز کھولیں",
  "driver.recovery.action.location": "لوکیشن سیٹنگز کھولیں",
  "driver.recovery.action.restart": "شیئرنگ دوبارہ شروع کریں",
  "driver.recovery.permission_lost_ios": "لوکیشن کی اجازت دیں: ہمیشہ (Always)",
  "driver.sheet.whyLocation.title": "لوکیشن کیوں محفوظ ہوتی ہے",
  "driver.sheet.whyLocation.body":
    "ڈیلیوری کی ہر انٹری کے ساتھ آپ کی لوکیشن ایک بار محفوظ ہوتی ہے۔\nانٹری اس کے بغیر بھی ہو جاتی ہے۔\nڈیوٹی پر ٹریکنگ نوٹس لاگو ہوتا ہے: پروفائل › ٹریکنگ نوٹس۔",
  "driver.sheet.measurements.title": "ٹرپ کا فاصلہ اور واقعات",
  "driver.sheet.measurements.body":
    "سینسر چیک کی اپڈیٹ سے پہلے کے ڈیٹا کی تصدیق نہیں ہوئی۔\nپورے ٹرپ کا ٹوٹل موجود نہیں۔\nفاصلہ اور واقعات اپڈیٹ کے بعد سے گنے گئے ہیں۔",
  "driver.sheet.safetyQueue.title": "بھیجنا باقی",
  "driver.sheet.safetyQueue.body":
    "سیفٹی ڈیٹا اس فون میں محفوظ ہے۔\nیہ خود بھیجا جاتا ہے؛ کچھ ریکارڈ دن میں ایک بار دوبارہ بھیجے جاتے ہیں۔\nلاگ آؤٹ کرنے پر بھی یہ رہتا ہے؛ دوبارہ لاگ ان کرنے پر بھیجا جاتا ہے۔",
  "driver.sheet.diagnostics.title": "ایپ کی رپورٹ",
  "driver.sheet.diagnostics.body":
    "ممکنہ حادثے یا ٹریکنگ رکنے کے بعد بھیجنے کے لیے رپورٹ محفوظ ہوتی ہے۔ آپ خود بھی بھیج سکتے ہیں۔\nاس میں ایپ، فون اور سسٹم کے ورژن، ٹریکنگ کی تبدیلیاں، ایرر کوڈ اور لوکیشن کی گنتی ہوتی ہے۔ آپ کہاں تھے، یہ نہیں ہوتا۔\nرپورٹ 7 دن رکھی جاتی ہے؛ آڈٹ لاگ میں بھیجنے والے کا نام ہوتا ہے۔ ڈسپیچ اور اجازت والے مینیجر آپ کی ڈیوٹی میں ٹریکنگ رکنے کی وارننگ دیکھتے ہیں۔",
  "driver.sheet.battery.title": "بیٹری سیٹنگز",
  "driver.sheet.battery.body": "فون لاک ہو تو شیئرنگ رک سکتی ہے۔ ہر فون کا مینو الگ ہوتا ہے۔",
  "driver.sheet.iosLocation.title": "آئی فون پر لوکیشن",
  "driver.sheet.iosLocation.body":
    "اسکرین لاک ہو تو اس کی ضرورت پڑتی ہے۔\nپہلے «ترفو استعمال کرتے وقت» کی اجازت دیں، پھر «ہمیشہ» چنیں۔\nاگر «ایک بار اجازت دیں» چنا تھا: سیٹنگز › پرائیویسی اور سیکیورٹی › لوکیشن سروسز › ترفو۔",
  "driver.sheet.autoChecks.title": "خودکار چیک",
  "driver.sheet.autoChecks.body":
    "ترفو بند ہو اور شیئرنگ رک جائے تو اطلاع نہیں آئے گی۔\nشیئرنگ ابھی چل رہی ہے۔\n«دوبارہ چیک کریں» دبائیں۔",
  "driver.sheet.officeTv.title": "آفس ٹی وی",
  "driver.sheet.permissions.title": "اجازتیں",
  "driver.sheet.permissions.body":
    "اینڈرائیڈ: لوکیشن کی اجازت «ہر وقت» (Allow all the time) رکھیں، اور نوٹیفکیشن کی اجازت دیں۔\nآئی فون: لوکیشن کی اجازت «ہمیشہ» رکھیں۔",
  "driver.sheet.turnOnLocationIos.body":
    "سیٹنگز › پرائیویسی اور سیکیورٹی › لوکیشن سروسز › آن۔\nترفو پر واپس آ کر شیئرنگ شروع کریں۔",
  "driver.sheet.safetyUploads.body":
    "رکے ہوئے: ایسے ٹرپ کے عام ریکارڈ جسے سرور نہیں جانتا۔\nیہ اسی فون میں رہتے ہیں اور دن میں ایک بار دوبارہ بھیجے جاتے ہیں۔\nایسے ٹرپ کے حادثے کی اطلاع ہر گھنٹے دوبارہ بھیجی جاتی ہے۔",
  "driver.sheet.drivingEvents.body":
    "جو واقعات بھیج دیے گئے، وہ اس فون سے ہٹ جاتے ہیں۔\nہر لائن میں: وقت، واقعہ، سب سے زیادہ، شروع کی رفتار اور ذریعہ۔",
  "driver.sheet.sensorReport.title": "سینسر رپورٹ · ٹیسٹ اکاؤنٹ",
  "driver.sheet.crashStatus.title": "سیفٹی چیک کی حالت",
  "driver.sheet.crashStatus.body":
    "وقت پر جواب نہیں دیا؟ اطلاع بھیجی جاتے ہی ڈسپیچ کو مل جاتی ہے۔\nجب تک نہ جائے، اس فون میں محفوظ ہے؛ سگنل آتے ہی خود چلا جائے گا۔\nآپ اب بھی اپنا جواب بدل سکتے ہیں۔",
};
