== Start
: Preset TutorialPreset
> NAVIGATE Campus
> TUT_ACTOR Wes
Wes: You can pay for ten levels at once now. Hold the button, and it goes on with whatever is cheapest. @tc303
Wes: Letting go is the part that takes practice. @tc304
