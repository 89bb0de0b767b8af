== Start
: Preset TutorialPreset
> TUT_ACTOR Wes
Wes: You can go back to floors you have won. People drop things when they lose. @ttb04
Wes: Gold, dust, and now and then a recipe. A few rounds a day are free. @ttb02
