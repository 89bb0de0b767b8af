== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Ned: [e=laugh]...so then I said, hello! Did I miss the start? @NedG
== LongTimeNoSee
Ned: [e=smile]You were away? I only just got here! @NedL
== Settled
Ned: [e=neutral]Good, a clock! Wrong, too! I like it here! @NedS
== Tap1
Ned: [e=worried]I set off early today. I got here late from further away. @Ned1
== Tap2
Ned: [e=smug]Yannick, this one's back! It's only from last year! @Ned2
== Tap3
Ned: [e=smile]I was born on a Tuesday. It was meant to be Monday. @Ned3
== TapFriend
Ned: [e=shy]FirstName, I was early for you once. You weren't there. I walked round the block. @NedF
== Wait1
Ned: [e=neutral]Are we waiting? I've never done this bit! @NedW
== Late
Ned: [e=laugh]...and that's why I'm late! Oh. You're later! Thank you! @NedN
== Winter
Ned: [e=worried]...slid past the door! I'll come in next time round! @NedI
== Birthday
Ned: [e=laugh]...birthday! I started yesterday, to be sure! Happy! @NedB
