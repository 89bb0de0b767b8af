== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ned: [e=laugh]...so then I said, hello, did I miss the start, @NedG
== LongTimeNoSee
Ned: [e=smile]You were away, I only just got here, @NedL
== Settled
Ned: [e=neutral]Good, a clock, wrong, too, I like it here, @NedS
== Tap1
Ned: [e=worried]I set off early today, so I got here late from further away, @Ned1
== Tap2
Ned: [e=smug]Yannick, this one's back, it's only from last year, @Ned2
== Tap3
Ned: [e=smile]I was born on a Tuesday, it was meant to be Monday, @Ned3
== TapFriend
Ned: [e=shy]I was early for you once, FirstName, you weren't there, I walked round the block. @NedF
== Wait1
Ned: [e=neutral]Are we waiting, I've never done this bit, @NedW
== Late
Ned: [e=laugh]...and that's why I'm late, oh, you're later, thank you, @NedN
== Winter
Ned: [e=worried]...slid past the door, I'll come in next time round, @NedI
== Birthday
Ned: [e=laugh]...birthday, I started yesterday, to be sure, happy, @NedB
== Inbox
Ned: [e=surprised]...and you've got letters, I meant to say so yesterday, @NedM
