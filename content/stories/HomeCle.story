== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Cle: [e=neutral]The cloud above you has been informed of its rights. @CleG
== LongTimeNoSee
Cle: [e=smile]You were away for two fronts and a drizzle. @CleL
== Settled
Cle: [e=neutral]Indoors, the ceiling has no legal standing. @CleS
== Tap1
Cle: [e=worried]My tea is cold again. It had every opportunity. @Cle1
== Tap2
Cle: [e=neutral]Yesterday's question: yes, but only in writing. @Cle2
== Tap3
Cle: [e=neutral]That one was accused of hail. I never believed it. @Cle3
== TapFriend
Cle: [e=smile]If it rains on you, I'll appeal. @CleF
== Wait1
Cle: [e=closed]The court of the sky sits at dawn. So do I, usually. @CleW
== Late
Cle: [e=neutral]Night clouds have the same rights. They read them less. @CleN
== Winter
Cle: [e=worried]Snow is rain that waited. I have to refile everything. @CleI
== Birthday
Cle: [e=smile]I obtained a dry day. For you. It was contested. @CleB
== Inbox
Cle: [e=think]You have letters. They may stay shut. I advised against it. @CleM
