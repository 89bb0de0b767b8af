== Start
: Preset TutorialPreset
> HAS_GUILD JumpIfComplete=Home
> TUT_ACTOR Wes
Wes: Eight floors. People have started to ask which house you sleep in. @tgu01
Wes: You don't have to. But a house has a fire, a pond, and somebody who notices when you're late. @tgu02
> NAVIGATE House
> WAIT 0.5
Wes: Read what they write about themselves. Then knock. They all pretend to be asleep. They aren't. @tgu03
> SAVE_CAMPUS GuildDone
-> End
== Home
> SAVE_CAMPUS GuildDone
-> End
== End
