== Start
: Preset HomeTachiePreset
: Localization HomeLines
== Greeting
Max: [e=laugh]Good eeeevening! Was that too high? @MaxG
== LongTimeNoSee
Max: [e=laugh]I rowed across to look for you! Then I sang, and everyone left! @MaxL
== Settled
Max: [e=smile]This room's in G! Most rooms are in G! @MaxS
== Tap1
Max: [e=worried]They said stop one of the two! They didn't say which! I'm waiting! @Max1
== Tap2
Max: [e=smile]The song has eight oars! I mean verses! I mean oars! @Max2
== Tap3
Max: [e=surprised]I sat on someone? Where? Hello? Sorry! @Max3
== TapFriend
Max: [e=shy]You stayed till the last verse. I had to make up more. @MaxF
== Wait1
Max: [e=neutral]I'm humming! It's what I do when I don't sing! @MaxW
== Late
Max: [e=laugh]I'm whispering the chorus! Can you heeear it? @MaxN
== Winter
Max: [e=worried]The oars froze. So I sang standing still. It's slower. @MaxI
== Birthday
Max: [e=laugh]Happy biiirthday! There are nineteen verses! Sit down! @MaxB
== Inbox
Max: [e=laugh]You've got letters! Read them out! I'll do the chorus! @MaxM
