import { type tracking as en } from "../en/tracking";

export const tracking: Record<keyof typeof en, string> = {
  "driver.battery.why": "শুরুর আগে ব্যাটারি সেটিংস দেখে নিন",
  "driver.battery.ios": "লোকেশনের অনুমতি দিন: Always",
  "driver.battery.afterInterruption": "এগুলো ঠিক করে ‘আবার শেয়ার করুন’ চাপুন।",
  "driver.battery.open": "ব্যাটারি সেটিংস খুলুন",
  "driver.battery.manual": "খোলা যায়নি · নিজে ফোনের সেটিংস খুলুন",
  "driver.battery.xiaomi":
    "সেটিংস › ‘Background autostart’ লিখে খুঁজুন › টারভো চালু করুন\nটারভোর অ্যাপ ইনফো › ব্যাটারি সেভার › কোনো বাধা নেই (No restrictions)",
  "driver.battery.oppo":
    "টারভোর অ্যাপ ইনফো › ব্যাটারির ব্যবহার (Battery usage)\nব্যাকগ্রাউন্ডে চলা ও নিজে চালু হওয়ার (Auto launch) অনুমতি দিন",
  "driver.battery.vivo":
    "সেটিংস › ‘Autostart’ লিখে খুঁজুন › টারভো চালু করুন\nব্যাটারি › ব্যাকগ্রাউন্ডে ব্যাটারি খরচের অনুমতি দিন",
  "driver.battery.huawei":
    "ব্যাটারি › অ্যাপ লঞ্চ (App launch) › টারভো\nManage manually › Auto-launch, Secondary launch, Run in background চালু করুন",
  "driver.battery.samsung":
    "ব্যাটারি › ব্যাকগ্রাউন্ডে ব্যবহারের সীমা (Background usage limits)\nSleeping ও Deep sleeping অ্যাপের তালিকা থেকে টারভো সরান\nNever sleeping অ্যাপের তালিকায় টারভো যোগ করুন",
  "driver.battery.motorola":
    "টারভোর অ্যাপ ইনফো › ব্যাটারি\nব্যাকগ্রাউন্ডে ব্যবহারের অনুমতি দিন › সীমিত নয় (Unrestricted)\nসেটিংস › ব্যাটারি › ব্যাটারি সেভার: বন্ধ (চালু থাকলে স্ক্রিন নিভলে লোকেশন বন্ধ হয়ে যায়)",
  "driver.battery.tecno":
    "Phone Master › Auto-start › টারভো চালু করুন\nটারভোর অ্যাপ ইনফো › ব্যাটারি › সীমিত নয় (Unrestricted)",
  "driver.battery.other": "ফোনের সেটিংস › অ্যাপ › টারভো\nব্যাটারি › ব্যাকগ্রাউন্ডে ব্যবহারের অনুমতি দিন",
  "driver.health.title": "ট্র্যাকিংয়ের অবস্থা",
  "driver.health.sampling": "লোকেশন নেওয়া: {mode}",
  "driver.health.sampling.trip": "ট্রিপ · GPS প্রতি সেকেন্ডে",
  "driver.health.sampling.moving": "চলছে · GPS প্রতি 5 সেকেন্ডে, লোকেশন প্রতি 15 সেকেন্ডে",
  "driver.health.sampling.parked": "থেমে আছে · GPS প্রতি 30 সেকেন্ডে, লোকেশন প্রতি মিনিটে",
  "driver.health.sampling.unknown": "নিশ্চিত নয়",
  "driver.health.sampling.off": "বন্ধ",
  "driver.health.lastFix": "শেষ লোকেশন: {age}",
  "driver.health.age.none": "এখনো নেই",
  "driver.health.age.seconds": "{n} সেকেন্ড আগে",
  "driver.health.age.minutes": "{n} মিনিট আগে",
  "driver.health.queued": "পাঠানো বাকি: {count}টি লোকেশন",
  "driver.health.battery": "ব্যাটারি অপটিমাইজেশন: {state}",
  "driver.health.battery.exempt": "টারভোর জন্য বন্ধ",
  "driver.health.battery.standard": "সাধারণ (টারভোর জন্যও চালু)",
  "driver.health.battery.restricted": "ফোন ব্যাকগ্রাউন্ডে চলতে বাধা দিচ্ছে",
  "driver.health.battery.unknown": "জানা নেই",
  "driver.health.powerSave": "ব্যাটারি সেভার চালু · ফোন লোকেশন দেরিতে দিতে পারে",
  "driver.health.saverBlocks": "ব্যাটারি সেভার চালু · স্ক্রিন নিভলে লোকেশন বন্ধ হয়",
  "driver.blocker.title": "ট্র্যাকিং বন্ধ হয়ে যাবে",
  "driver.blocker.battery_saver_location":
    "স্ক্রিন নিভলে ব্যাটারি সেভার লোকেশন বন্ধ করে দেয়। ফোন পকেটে থাকলে টারভো আপনার লোকেশন শেয়ার করতে পারে না।",
  "driver.blocker.background_restricted":
    "এই ফোন টারভোকে ব্যাকগ্রাউন্ডে চলতে বাধা দেয়, তাই লোকেশন শেয়ার বন্ধ হয়ে যাবে।",
  "driver.blocker.fix.battery_saver_location":
    "ব্যাটারি সেভার বন্ধ করুন: সেটিংস › ব্যাটারি › ব্যাটারি সেভার › ব্যাটারি সেভার ব্যবহার করুন: বন্ধ। এর সময়সূচিও বন্ধ করুন।",
  "driver.blocker.fix.background_restricted":
    "টারভোর অ্যাপ ইনফো › ব্যাটারি › ব্যাকগ্রাউন্ডে ব্যবহারের অনুমতি দিন › সীমিত নয় (Unrestricted)",
  "driver.blocker.open.battery_saver_location": "ব্যাটারি সেভার খুলুন",
  "driver.blocker.open.background_restricted": "টারভোর ব্যাটারি সেটিংস খুলুন",
  "driver.blocker.throttle": "স্ক্রিন নিভে থাকলে ফোন প্রতি 30 মিনিটে একটি লোকেশন পাঠায়।",
  "driver.blocker.screen.why":
    "ফোন চার্জে থাকলে টারভো স্ক্রিন কম আলোয় জ্বালিয়ে রাখতে পারে, তাহলে এই ট্রিপে লোকেশন চালু থাকে। স্ক্রিন GPS-এর চেয়ে বেশি ব্যাটারি খরচ করে, তাই চার্জার লাগিয়ে রাখতে হবে।",
  "driver.blocker.screen.hold": "চার্জের সময় স্ক্রিন জ্বালিয়ে রাখুন",
  "driver.blocker.screen.release": "স্ক্রিন নিভতে দিন",
  "driver.blocker.screen.held": "টারভো খোলা থাকলে স্ক্রিন জ্বলে থাকবে",
  "driver.blocker.later": "এখন নয় · 10 মিনিট পরে মনে করিয়ে দিন",
  "driver.diagnostics.notice":
    "দুর্ঘটনার সন্দেহ হলে বা ট্র্যাকিং থেমে গেলে টারভো নিজে থেকে অ্যাপের রিপোর্ট তৈরি করে। আপনি নিজেও রিপোর্ট পাঠাতে পারেন। এতে থাকে অ্যাপের ভার্সন, ফোনের মডেলের ধরন, সিস্টেমের ভার্সন, ট্র্যাকিংয়ের বদল, সাম্প্রতিক এরর কোড, আর কতটি লোকেশন সেভ ও পাঠানো হয়েছে। আপনি কোথায় ছিলেন তা এতে থাকে না। টারভো রিপোর্ট 7 দিন রাখে, আর কে পাঠিয়েছেন তা অডিট লগে লিখে রাখে। এখনকার ডিউটিতে ট্র্যাকিং থেমে গেলে ডিসপ্যাচ ও দায়িত্বে থাকা ম্যানেজারেরা তার সতর্কতা দেখতে পারেন।",
  "driver.diagnostics.send": "অ্যাপের রিপোর্ট পাঠান",
  "driver.diagnostics.queued": "রিপোর্ট সেভ হয়েছে · পাঠানো হবে",
  "driver.diagnostics.failed": "রিপোর্ট সেভ হয়নি · আবার চেষ্টা করুন",
  "driver.diagnostics.line": "অ্যাপের রিপোর্ট চালু",
  "driver.recovery.location_disabled": "লোকেশন বন্ধ",
  "driver.recovery.approximate_location": "সুনির্দিষ্ট (Precise) লোকেশন বন্ধ",
  "driver.recovery.permission_lost": "লোকেশনের অনুমতি দিন: সব সময় (Allow all the time)",
  "driver.recovery.notification_denied": "নোটিফিকেশন বন্ধ",
  "driver.recovery.foreground_notice_missing": "শেয়ারের নোটিফিকেশন দেখা যাচ্ছে না",
  "driver.recovery.rebooted": "ফোন রিস্টার্ট হয়েছে",
  "driver.recovery.service_stopped": "লোকেশন সার্ভিস থেমে গেছে",
  "driver.recovery.location_stale": "নতুন লোকেশন আসছে না",
  "driver.recovery.background_restricted": "ব্যাটারি সেটিংস শেয়ার আটকে দিতে পারে",
  "driver.recovery.unknown": "শেয়ার থেমে গেছে · কারণ জানা নেই",
  "driver.recovery.watchdog": "শেয়ার চালু · অটো চেক চলছে না",
  "driver.recovery.action.watchdog": "আবার চেক করুন",
  "driver.recovery.action.app": "টারভোর সেটিংস খুলুন",
  "driver.recovery.action.location": "লোকেশন সেটিংস খুলুন",
  "driver.recovery.action.restart": "আবার শেয়ার করুন",
  "driver.recovery.permission_lost_ios": "লোকেশনের অনুমতি দিন: Always",
  "driver.sheet.whyLocation.title": "লোকেশন কেন সেভ হয়",
  "driver.sheet.whyLocation.body":
    "ডেলিভারির প্রতিটি এন্ট্রিতে আপনার লোকেশন একবার সেভ হয়।\nলোকেশন ছাড়াও এন্ট্রি করা যায়।\nডিউটির সময় ট্র্যাকিং নোটিশের নিয়ম চলে: প্রোফাইল › ট্র্যাকিং নোটিশ।",
  "driver.sheet.measurements.title": "ট্রিপের হিসাব",
  "driver.sheet.measurements.body":
    "ড্রাইভিং চেক আপডেটের আগের তথ্য যাচাই করা হয়নি।\nপুরো ট্রিপের মোট হিসাব নেই।\nদূরত্ব ও ঘটনা আপডেটের পর থেকে গোনা হয়।",
  "driver.sheet.safetyQueue.title": "পাঠানো বাকি",
  "driver.sheet.safetyQueue.body":
    "সেফটি ডেটা এই ফোনে সেভ আছে।\nএটি নিজে থেকে পাঠানো হয়; কিছু রেকর্ড দিনে একবার আবার পাঠানোর চেষ্টা হয়।\nলগআউট করলেও এটি থাকে; আবার লগইন করলে পাঠানো হয়।",
  "driver.sheet.diagnostics.title": "অ্যাপের রিপোর্ট",
  "driver.sheet.diagnostics.body":
    "দুর্ঘটনার সন্দেহ হলে বা ট্র্যাকিং থেমে গেলে পাঠানোর জন্য একটি রিপোর্ট সেভ হয়। আপনি নিজেও পাঠাতে পারেন।\nএতে থাকে অ্যাপ, ফোন ও সিস্টেমের ভার্সন, ট্র্যাকিংয়ের বদল, এরর কোড ও লোকেশনের সংখ্যা। আপনি কোথায় ছিলেন তা থাকে না।\nরিপোর্ট 7 দিন রাখা হয়; কে পাঠিয়েছেন তা অডিট লগে থাকে। আপনার ডিউটিতে ট্র্যাকিং থেমে গেলে ডিসপ্যাচ ও দায়িত্বে থাকা ম্যানেজারেরা তার সতর্কতা দেখেন।",
  "driver.sheet.battery.title": "ব্যাটারি সেটিংস",
  "driver.sheet.battery.body": "ফোন লক থাকলে শেয়ার থেমে যেতে পারে। একেক ফোনে মেনু একেক রকম।",
  "driver.sheet.iosLocation.title": "iPhone-এ লোকেশন",
  "driver.sheet.iosLocation.body":
    "স্ক্রিন লক থাকলে এটি লাগে।\nটারভোকে ‘While Using’ অনুমতি দিন, তারপর ‘Always’ বেছে নিন।\n‘Allow Once’ বেছে নিয়েছিলেন? Settings › Privacy & Security › Location Services › টারভো।",
  "driver.sheet.autoChecks.title": "অটো চেক",
  "driver.sheet.autoChecks.body":
    "টারভো বন্ধ থাকা অবস্থায় শেয়ার থেমে গেলে আপনি খবর পাবেন না।\nশেয়ার ঠিকই চলছে।\n‘আবার চেক করুন’ চাপুন।",
  "driver.sheet.officeTv.title": "অফিসের টিভি",
  "driver.sheet.permissions.title": "অনুমতি",
  "driver.sheet.permissions.body":
    "Android: লোকেশনে ‘সব সময়’ (Allow all the time) অনুমতি দিন, নোটিফিকেশনেরও অনুমতি দিন।\niPhone: লোকেশনে ‘Always’ বেছে নিন।",
  "driver.sheet.turnOnLocationIos.body":
    "Settings › Privacy & Security › Location Services › চালু করুন।\nটারভোতে ফিরে শেয়ার শুরু করুন।",
  "driver.sheet.safetyUploads.body":
    "আটকে আছে: সার্ভার চেনে না এমন ট্রিপের সাধারণ রেকর্ড।\nএগুলো এই ফোনে থাকে, দিনে একবার আবার পাঠানোর চেষ্টা হয়।\nঅচেনা ট্রিপের দুর্ঘটনার খবর ঘণ্টায় একবার আবার পাঠানোর চেষ্টা হয়।",
  "driver.sheet.drivingEvents.body":
    "পাঠানো হয়ে গেলে ঘটনা এই ফোন থেকে মুছে যায়।\nপ্রতি লাইনে থাকে সময়, ঘটনা, সর্বোচ্চ মান, শুরুর গতি ও উৎস।",
  "driver.sheet.sensorReport.title": "সেন্সর রিপোর্ট · টেস্ট অ্যাকাউন্ট",
  "driver.sheet.crashStatus.title": "সেফটি চেকের অবস্থা",
  "driver.sheet.crashStatus.body":
    "সময়মতো উত্তর দেননি? খবর পাঠানো হলে ডিসপ্যাচ তা পায়।\n‘এখনো পাঠানো হয়নি’ মানে এই ফোনে সেভ আছে; নেটওয়ার্ক এলে পাঠানো হবে।\nআপনি এখনো উত্তর বদলাতে পারেন।",
};
