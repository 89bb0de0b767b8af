== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Tho: [e=smug]You're late, and that coat is brave. @ThoG
== LongTimeNoSee
Tho: [e=smile]It was peaceful without you. Nobody answered back. I hated it. @ThoL
== Settled
Tho: [e=neutral]The cushions are trying too hard. @ThoS
== Tap1
Tho: [e=smug]I have six apologies on me. None of them is dated. @Tho1
== Tap2
Tho: [e=neutral]Wolfram was honest for a whole night. I took notes for the other twenty-seven. @Tho2
== Tap3
Tho: [e=surprised]You disagree? Good. Sit down. Go on. @Tho3
== TapFriend
Tho: [e=shy]I had something rude ready. I can't find it. Stay, FirstName. @ThoF
== Wait1
Tho: [e=closed]Say something wrong. It's too quiet. @ThoW
== Late
Tho: [e=smug]You look tired. The chair looks worse. Sit on it. @ThoN
== Winter
Tho: [e=neutral]That hat is a mistake. Keep it on. It's cold. @ThoI
== Birthday
Tho: [e=shy]You've aged well. Since yesterday. I mean it. @ThoB
== Inbox
Tho: [e=smug]You have letters. No apology from me. I still have all six. @ThoM
