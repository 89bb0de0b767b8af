== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Lau: [e=neutral]Good evening. Mind the step. It is under the lake, but mind it. @LauG
== LongTimeNoSee
Lau: [e=smile]I kept a candle in every window. I am told the fish read by them. @LauL
== Settled
Lau: [e=surprised]Dry. Floor to ceiling. How do people bear it? @LauS
== Tap1
Lau: [e=neutral]Eighty-one windows. I pay for them all. Four can still be opened, from outside. @Lau1
== Tap2
Lau: [e=worried]Jason brought up my staircase. One step of it. I had it dried. @Lau2
== Tap3
Lau: [e=smug]My ancestors held the marsh for six hundred years. Then it held them. @Lau3
== TapFriend
Lau: [e=shy]If it ever rises, you'll have the blue room. It has a view of up. @LauF
== Wait1
Lau: [e=closed]I am used to waiting. Mostly for low water. @LauW
== Late
Lau: [e=neutral]At this hour my ballroom is lit. By fish. @LauN
== Winter
Lau: [e=smile]The lake froze. For once, my castle has a roof. @LauI
== Birthday
Lau: [e=smile]I declare a holiday. In nine rooms. All of them wet. @LauB
== Inbox
Lau: [e=sad]You have letters. Mine come with the tide. Treasure dry ones. @LauM
