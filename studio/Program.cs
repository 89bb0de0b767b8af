using Nightlore.Studio;

IMaker[] makers =
[
    new PeopleMaker(),
    new PlaceMaker(),
    new MusicMaker(),
    new VoiceMaker(),
];

return Commands.Run(args, makers);
