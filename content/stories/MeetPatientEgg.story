== Start
: Preset TutorialPreset
: Localization Introductions
: HasNoDecline true
: TellsOf PatientEggNameButton
> TUT_ACTOR Eug
Eug: Somebody has found an egg. It isn't my dragon's. I asked. @me06
Eug: If you keep it warm, it hatches. It lies on the right. Quietly, please. @me07
